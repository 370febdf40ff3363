/** 16 kHz, 16 bit. */
const BYTES_PER_MS = 32;
/** One call takes only so many arguments. */
const STEP = 0x8000;

export function millisecondsOf(chunks: Uint8Array[]): number {
  return chunks.reduce((total, { length }) => total + length, 0) / BYTES_PER_MS;
}

export function toBase64(chunks: Uint8Array[]): string {
  let text = "";
  for (const chunk of chunks)
    for (let start = 0; start < chunk.length; start += STEP)
      text += String.fromCharCode(...chunk.subarray(start, start + STEP));
  return btoa(text);
}
