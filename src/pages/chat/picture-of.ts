/** Others send pictures as data. Whatever else stands there must not be fetched: it would tell who reads the message. */
export function pictureOf(data: string | null | undefined): string {
  return data && /^data:image\/(png|jpe?g|gif|webp|bmp);base64,/i.test(data) ? data : '';
}
