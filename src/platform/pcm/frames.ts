/** 20 ms of all that the app hears. */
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

/** The whole frames, and a copy of what follows them. */
export function splitPcmFrames(bytes: Uint8Array, frameSize = HANDS_FREE_PCM_FRAME_SIZE_BYTES) {
  const frames: Uint8Array[] = [];
  let at = 0;
  for (; at + frameSize <= bytes.length; at += frameSize)
    frames.push(bytes.slice(at, at + frameSize));
  return { frames, remainder: bytes.slice(at) };
}

/** At most one frame's bytes, with silence up to its end. Nothing when there are none. */
export function padPcmFrame(
  bytes: Uint8Array,
  frameSize = HANDS_FREE_PCM_FRAME_SIZE_BYTES,
): Uint8Array | undefined {
  if (bytes.length === 0) return undefined;
  const frame = new Uint8Array(frameSize);
  frame.set(bytes);
  return frame;
}
