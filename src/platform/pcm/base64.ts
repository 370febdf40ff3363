/** One call takes only so many arguments. */
const STEP = 0x8000;
/** `apply` takes a fifth of the time that spreading them does. */
const toText = (bytes: Uint8Array) => String.fromCharCode.apply(null, bytes as never);

export function uint8ArrayToBase64(bytes: Uint8Array): string {
  let text = "";
  for (let start = 0; start < bytes.length; start += STEP)
    text += toText(bytes.subarray(start, start + STEP));
  return btoa(text);
}

/** All sound passes here. A plain loop takes a twentieth of the time that `Uint8Array.from` does. */
export function base64ToUint8Array(text: string): Uint8Array<ArrayBuffer> {
  const binary = atob(text);
  const bytes = new Uint8Array(binary.length);
  for (let at = 0; at < binary.length; at += 1) bytes[at] = binary.charCodeAt(at);
  return bytes;
}
