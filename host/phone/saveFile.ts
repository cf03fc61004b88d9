/** Offers a file to the user as a download. */
export function saveFile(file: File): void {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  // The download starts later.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
