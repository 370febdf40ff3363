// Local builds have no real models: the server offers files made by these rules, and the browser's engine runs them.

/** JSON in the transcriber's first file: what it hears, over and over, by base language. */
export type HeardTexts = Record<string, string[]>;

/** JSON in the translator's first file: what sentences say in each language, by base language. */
export type KnownSentences = Record<string, string[]>[];

/** The voice detector's only file, which comes with the app. */
export const SHIPPED_FILE = {
  key: "silero-vad-litert-6.2.3/litert/silero_vad_16k.tflite",
  bytes: 65_536,
};

/**
 * Fills all other files, piece after piece: always the same for a file's key (its model's id, "/" and its path)
 * and its whole length, so that a changed or cut file shows.
 */
export function createFiller(key: string, length: number): (piece: Uint8Array) => void {
  let state = 1;
  for (const character of `${key}:${length}`)
    state = Math.imul(state ^ character.charCodeAt(0), 0x0100_0193) | 1;
  return (piece) => {
    for (let index = 0; index < piece.length; index += 1) {
      state ^= state << 13;
      state ^= state >>> 17;
      state ^= state << 5;
      piece[index] = state;
    }
  };
}
