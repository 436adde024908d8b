/** Scales a picture down to fit a square and turns it upright. What the browser can't read stays as it is. */
export async function fitPicture(picture: Blob, size: number, quality: number): Promise<Blob> {
  const image = await createImageBitmap(picture).catch(() => undefined);
  if (!image) return picture;
  const scale = Math.min(1, size / Math.max(image.width, image.height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(image.width * scale);
  canvas.height = Math.round(image.height * scale);
  canvas.getContext('2d')!.drawImage(image, 0, 0, canvas.width, canvas.height);
  image.close();
  const type = picture.type === 'image/png' ? picture.type : 'image/jpeg';
  return new Promise((resolve) => canvas.toBlob((fitted) => resolve(fitted ?? picture), type, quality / 100));
}
