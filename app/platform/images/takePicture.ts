import { devices } from "../device/devices";
import { storeImage } from "./storeImage";
import styles from "./takePicture.module.css";

/**
 * Shows the camera's picture with a shutter. Answers the path of the picture taken, or null if the user cancelled or
 * `signal` was aborted. Rejects if the camera does not open.
 */
export async function takePicture(
  texts: { take: string; cancel: string },
  signal?: AbortSignal,
): Promise<string | null> {
  await devices.open(["camera"]);
  const track = devices.take("camera");
  if (!track) throw new Error("The camera is in use");
  if (signal?.aborted) {
    track.stop();
    return null;
  }

  const dialog = document.createElement("dialog");
  dialog.className = styles.camera ?? "";
  const video = document.createElement("video");
  Object.assign(video, { autoplay: true, muted: true, playsInline: true, srcObject: new MediaStream([track]) });
  const shutter = button(styles.shutter, "", texts.take);
  const cancel = button(styles.cancel, texts.cancel, texts.cancel);
  dialog.append(video, cancel, shutter);
  document.body.append(dialog);
  dialog.showModal();
  shutter.focus();

  try {
    return await new Promise((resolve, reject) => {
      shutter.onclick = () => {
        // Ignored until the camera shows a picture.
        if (video.videoWidth > 0) storeImage(video).then(resolve, reject);
      };
      cancel.onclick = () => dialog.close();
      dialog.onclose = () => resolve(null);
      signal?.addEventListener("abort", () => dialog.close());
    });
  } finally {
    track.stop();
    dialog.remove();
  }
}

function button(className: string | undefined, text: string, label: string): HTMLButtonElement {
  const element = document.createElement("button");
  element.type = "button";
  element.className = className ?? "";
  element.textContent = text;
  element.ariaLabel = label;
  return element;
}
