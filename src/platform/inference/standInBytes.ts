/** The model file that is bundled with the app, in builds with stand-in models. */
export const bundledStandIn = {
  path: "silero-vad-litert-6.2.3/litert/silero_vad_16k.tflite",
  bytes: 40_000,
};

/**
 * The content of stand-in models' files: pseudo-random, so that it can't be compressed, and always the same for a path.
 */
export function standInBytes(path: string, length: number): Uint8Array<ArrayBuffer> {
  let state = 2_166_136_261;
  for (const character of path)
    state = Math.imul(state ^ (character.codePointAt(0) ?? 0), 16_777_619);
  const bytes = new Uint8Array(length);
  for (let at = 0; at < length; at += 1) {
    state ^= state << 13;
    state ^= state >>> 17;
    state ^= state << 5;
    bytes[at] = state;
  }
  return bytes;
}
