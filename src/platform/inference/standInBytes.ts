/** The file of a model that comes with the app, in builds whose models are stand-ins. */
export const bundledStandIn = {
  path: "silero-vad-litert-6.2.3/litert/silero_vad_16k.tflite",
  bytes: 40_000,
};

/** What fills the files of stand-in models: looks random, can't be compressed, and is always the same for a path. */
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
