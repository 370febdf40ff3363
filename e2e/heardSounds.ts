import type { Page } from "@playwright/test";
import type { Control } from "./fixtures";

const sumOf = (bytes: Uint8Array) => bytes.reduce((sum, byte) => (sum * 31 + byte) >>> 0, 7);

/**
 * Returns a function that lists which of these recordings were played, in order. Any other sound counts as "?". Call
 * it before the page is opened.
 */
export async function listen(page: Page, control: Control, checksums: string[]) {
  await page.addInitScript(() => {
    const heard: Promise<number[]>[] = [];
    Object.assign(globalThis, { heard });
    const sounds = new Map<string, Blob>();
    const { createObjectURL } = URL;
    URL.createObjectURL = (sound: Blob) => {
      const address = createObjectURL.call(URL, sound);
      sounds.set(address, sound);
      return address;
    };
    const note = ({ target }: Event) => {
      const sound = sounds.get((target as HTMLMediaElement).src);
      const reading = Promise.resolve(sound?.arrayBuffer());
      heard.push(reading.then((bytes) => [...new Uint8Array(bytes ?? new ArrayBuffer())]));
    };
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () {
      // The same listener is added only once, however often a player is reused.
      this.addEventListener("playing", note);
      return play.call(this);
    };
  });
  const names = new Map<number, string>();
  for (const checksum of checksums) {
    const recording = await fetch(`${control.origin}/files/sounds/${checksum}.wav`);
    names.set(sumOf(new Uint8Array(await recording.arrayBuffer())), checksum);
  }
  return async (): Promise<string[]> => {
    const heard = await page.evaluate(() =>
      Promise.all((globalThis as unknown as { heard: Promise<number[]>[] }).heard),
    );
    return heard.map((bytes) => names.get(sumOf(Uint8Array.from(bytes))) ?? "?");
  };
}
