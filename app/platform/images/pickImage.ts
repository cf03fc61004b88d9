import { storeImage } from "./storeImage";

/**
 * Lets the user choose a picture. Must be called right after a tap. Answers a path, or null if nothing was chosen. A
 * phone takes a second or two to store a large picture: `whileStoring` can show that.
 */
export function pickFromGallery(
  whileStoring = (storing: Promise<string>): Promise<string> => storing,
): Promise<string | null> {
  const input = document.createElement("input");
  input.type = "file";
  input.accept = "image/*";
  // Safari may drop a field that is not in the document before the user has chosen.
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
