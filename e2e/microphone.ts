import { once } from "node:events";
import { writeFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { Worker } from "node:worker_threads";
import { samplesOf } from "../server/speech/wav";
import { toWav } from "../src/platform/pcm/wav";
import { type Control, type Page, expect, test as base } from "./fixtures";

/** Samples per second, as in the server's generated speech. */
const rate = 22_050;
const samplesIn = (ms: number) => Math.round((ms * rate) / 1000);

interface Sentence {
  text: string;
  culture: string;
}
type Sound = Buffer | Sentence;

const isSentence = (sound: Sound): sound is Sentence => "culture" in sound;

export const sentence = (text: string, culture = "en-US"): Sentence => ({ text, culture });

export const silence = (ms: number): Buffer => Buffer.alloc(samplesIn(ms) * 2);

/** Noise. From 260 on it counts as speech, below as background noise. */
export function noise(ms: number, loudness = 1000): Buffer {
  const samples = Int16Array.from(
    { length: samplesIn(ms) },
    () => (Math.random() * 2 - 1) * loudness * Math.sqrt(3),
  );
  return Buffer.from(samples.buffer);
}

const spoken = new Map<string, Buffer>();

/** The sentence as generated speech of the server. */
async function speak({ text, culture }: Sentence): Promise<Buffer> {
  const key = `${culture} ${text}`;
  const known = spoken.get(key);
  if (known) return known;
  const voice = new Worker(path.resolve("server/speech/voiceWorker.mjs"), { execArgv: [] });
  voice.postMessage({ id: 1, text, voices: [culture.toLowerCase(), culture.split("-")[0]] });
  const [{ wav, error }] = (await once(voice, "message")) as [{ wav?: Uint8Array; error?: string }];
  await voice.terminate();
  if (!wav) throw new Error(error ?? `There is no voice for ${culture}.`);
  // The server counts one word per 200 ms. A longer sound would start the next sentence as well.
  const longest = text.split(/\s+/).length * 200 + 200;
  const sound = samplesOf(Buffer.from(wav)).subarray(0, samplesIn(longest) * 2);
  spoken.set(key, sound);
  return sound;
}

/** The sound that the browser's fake microphone records. */
export class Microphone {
  constructor(
    private readonly file: string,
    private readonly control: Control,
  ) {}

  /**
   * Plays from the beginning each time the app opens the microphone, followed by silence. The server recognizes the
   * sentences in it, each once, and nothing else.
   */
  async hears(...sounds: Sound[]): Promise<void> {
    const parts: Buffer[] = [];
    for (const sound of sounds) parts.push(isSentence(sound) ? await speak(sound) : sound);
    // The browser repeats the last moment of the file.
    parts.push(silence(1000));
    writeFileSync(this.file, toWav(parts, rate));
    await this.control.utterances(
      sounds.filter(isSentence).map(({ text, culture }) => ({ text, languageCode: culture })),
    );
  }
}

/** For journeys with speech. */
export const test = base.extend<{ microphone: Microphone }, { microphoneFile: string }>({
  microphoneFile: [
    // oxlint-disable-next-line no-empty-pattern -- Playwright asks for one.
    async ({}, use, { workerIndex }) => {
      const file = path.join(tmpdir(), `microphone-${process.pid}-${workerIndex}.wav`);
      writeFileSync(file, toWav([silence(100)], rate));
      await use(file);
      rmSync(file);
    },
    { scope: "worker" },
  ],
  launchOptions: [
    async ({ launchOptions, microphoneFile }, use) =>
      use({
        ...launchOptions,
        args: [
          ...(launchOptions.args ?? []),
          `--use-file-for-fake-audio-capture=${microphoneFile}%noloop`,
        ],
      }),
    { scope: "worker" },
  ],
  microphone: async ({ microphoneFile, control }, use) => {
    const microphone = new Microphone(microphoneFile, control);
    await microphone.hears();
    await use(microphone);
  },
});

export { expect, type Page };
