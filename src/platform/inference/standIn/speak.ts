import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { toPcm } from "#/platform/pcm/samples";

const RATE = 24_000;
const FADE = RATE / 100;
const VOLUME = 0.25;
const CHUNK_BYTES = 48_000;

/** Returns a tone instead of speech: as long as the text takes to read, with a pitch computed from its letters. */
export function speak({ text }: { text: string }): string[] {
  const letters = [...text];
  const milliseconds = Math.min(6000, Math.max(400, 60 * letters.length));
  const seed = letters.reduce((sum, letter) => (sum * 31 + letter.codePointAt(0)!) % 65_536, 7);
  const pitch = 220 + (seed % 660);
  const count = (milliseconds * RATE) / 1000;
  const pcm = toPcm(
    Float32Array.from({ length: count }, (_, at) => {
      const fade = Math.min(1, at / FADE, (count - 1 - at) / FADE);
      return VOLUME * fade * Math.sin((2 * Math.PI * pitch * at) / RATE);
    }),
  );
  return Array.from({ length: Math.ceil(pcm.length / CHUNK_BYTES) }, (_, index) =>
    uint8ArrayToBase64(pcm.subarray(index * CHUNK_BYTES, (index + 1) * CHUNK_BYTES)),
  );
}
