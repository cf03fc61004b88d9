import { storeImage } from "./storeImage";

/**
 * Lets the person choose a picture. Must be called while a tap still counts. Answers a path, or null if nothing was chosen.
 * A phone takes a second or two to store a large picture: `whileStoring` can show that.
 */
export function pickFromGallery(
  whileStoring = (storing: Promise<string>): Promise<string> => storing,
): Promise<string | null> {
  const input = document.createElement("input");
  input.type = "file";
  input.accept = "image/*";
  // Safari may forget a field that stands nowhere before the person has chosen.
  input.hidden = true;
  document.body.append(input);
  return new Promise<string | null>((resolve, reject) => {
    input.addEventListener("cancel", () => resolve(null));
    input.addEventListener("change", () => {
      const [file] = input.files ?? [];
      if (file) whileStoring(storeImage(file)).then(resolve, reject);
      else resolve(null);
    });
    input.click();
  }).finally(() => input.remove());
}
