/** A function call takes a limited number of arguments. */
const STEP = 0x8000;
/** `apply` is five times as fast as spreading them. */
const toText = (bytes: Uint8Array) => String.fromCharCode.apply(null, bytes as never);

export function uint8ArrayToBase64(bytes: Uint8Array): string {
  let text = "";
  for (let start = 0; start < bytes.length; start += STEP)
    text += toText(bytes.subarray(start, start + STEP));
  return btoa(text);
}

/** A plain loop is twenty times as fast as `Uint8Array.from`, and all sound passes through here. */
export function base64ToUint8Array(text: string): Uint8Array<ArrayBuffer> {
  const binary = atob(text);
  const bytes = new Uint8Array(binary.length);
  for (let at = 0; at < binary.length; at += 1) bytes[at] = binary.charCodeAt(at);
  return bytes;
}
