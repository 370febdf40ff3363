/** 20 ms at `SAMPLE_RATE`. */
export const HANDS_FREE_PCM_FRAME_SIZE_BYTES = 640;

export function joinBytes(pieces: Uint8Array[]): Uint8Array<ArrayBuffer> {
  const all = new Uint8Array(pieces.reduce((length, piece) => length + piece.length, 0));
  let at = 0;
  for (const piece of pieces) {
    all.set(piece, at);
    at += piece.length;
  }
  return all;
}

/** Splits the bytes into whole frames and a remainder. */
export function splitPcmFrames(bytes: Uint8Array, frameSize = HANDS_FREE_PCM_FRAME_SIZE_BYTES) {
  const frames: Uint8Array[] = [];
  let at = 0;
  for (; at + frameSize <= bytes.length; at += frameSize)
    frames.push(bytes.slice(at, at + frameSize));
  return { frames, remainder: bytes.slice(at) };
}

/** Fills up to one frame of bytes with silence. Returns undefined for no bytes. */
export function padPcmFrame(
  bytes: Uint8Array,
  frameSize = HANDS_FREE_PCM_FRAME_SIZE_BYTES,
): Uint8Array | undefined {
  if (bytes.length === 0) return undefined;
  const frame = new Uint8Array(frameSize);
  frame.set(bytes);
  return frame;
}
