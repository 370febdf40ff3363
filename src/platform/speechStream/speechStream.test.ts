import { expect, it, vi } from "vitest";
import { toWav } from "#/platform/pcm/wav";
import type { PlaybackOptions } from "#/platform/audioPlayback/types";
import { createSpeechStream } from "./createSpeechStream";
import { WavReader } from "#/platform/pcm/WavReader";

const settle = () => new Promise<void>((resolve) => setTimeout(resolve, 0));
const pcm = Uint8Array.from([0, 0x40, 0, 0xc0, 0, 0x20, 0, 0xe0]);
const samples = [0.5, -0.5, 0.25, -0.25];

it("reads samples however the bytes are cut, and nothing that follows them", () => {
  const wav = toWav([pcm]);
  const withTrailer = Uint8Array.from([...wav, ...new TextEncoder().encode("LIST")]);
  for (const step of [1, 3, 7, 45, 100]) {
    const reader = new WavReader();
    const read: number[] = [];
    for (let at = 0; at < withTrailer.length; at += step)
      read.push(...reader.read(withTrailer.slice(at, at + step)));
    expect([reader.sampleRate, read]).toEqual([16_000, samples]);
  }
});

function setUp() {
  const heard: number[] = [];
  const whole: string[] = [];
  let connection!: ReadableStreamDefaultController<Uint8Array>;
  let silence = () => {};
  const ask = vi.fn(async () => {
    const body = new ReadableStream<Uint8Array>({ start: (opened) => void (connection = opened) });
    return { ok: true, status: 200, body } as unknown as Response;
  });
  const stop = vi.fn();
  const stream = createSpeechStream({
    ask,
    open: async () => ({
      write: (piece) => void heard.push(...piece),
      finish: () => new Promise((resolve) => (silence = resolve)),
      stop,
    }),
    play: (source, options: PlaybackOptions = {}) => {
      whole.push(String(source));
      options.onStarted?.();
      queueMicrotask(() => options.onEnded?.());
      return { stop: () => {}, setSpeed: () => {} };
    },
    sounds: { keep: async (sound) => `kept ${sound.length}`, remove: async () => {} },
  });
  const started = vi.fn();
  stream.onStarted(started);
  const play = (cacheKey = "a") =>
    stream.play({
      cacheKey,
      playbackId: "driver",
      endpoint: "/",
      headers: {},
      body: "",
      send: async () => new Response(),
      handsFreeAudioMode: false,
      speed: 1,
    });
  return {
    ask,
    heard,
    play,
    started,
    stop,
    stream,
    whole,
    arrive: async (bytes: Uint8Array) => (connection.enqueue(bytes), settle()),
    close: async () => (connection.close(), settle()),
    cut: async () => (connection.error(new TypeError("network")), settle()),
    end: () => silence(),
  };
}

it("is heard with the first bytes, and once whole again without asking", async () => {
  const speech = setUp();
  const playing = speech.play();
  await settle();
  const wav = toWav([pcm]);
  await speech.arrive(wav.slice(0, 48));
  expect(speech.heard).toEqual(samples.slice(0, 2));
  expect(speech.started).toHaveBeenCalledWith({ playbackId: "driver" });
  await speech.arrive(wav.slice(48));
  await speech.close();
  speech.end();
  expect(await playing).toEqual({ generated: true });
  expect(speech.heard).toEqual(samples);

  expect(await speech.play()).toEqual({ generated: false });
  expect(speech.ask).toHaveBeenCalledTimes(1);
  expect(speech.whole).toEqual([`kept ${wav.length}`]);
});

it("is played as a whole when it is another kind of sound", async () => {
  const bytes = new TextEncoder().encode("ID3 and so on, twelve bytes at least");
  const speech = setUp();
  const playing = speech.play();
  await settle();
  await speech.arrive(bytes);
  await speech.arrive(bytes);
  expect(speech.whole).toEqual([]);
  await speech.close();
  expect(await playing).toEqual({ generated: true });
  expect(speech.whole).toEqual([`kept ${2 * bytes.length}`]);
});

it("fails when the connection is cut, and says so when it was cancelled", async () => {
  const speech = setUp();
  const cut = speech.play();
  const failure = expect(cut).rejects.toThrow("network");
  await settle();
  await speech.arrive(toWav([pcm]));
  await speech.cut();
  await failure;
  expect(speech.stop).toHaveBeenCalledTimes(1);

  const cancelled = speech.play();
  await settle();
  await speech.stream.cancel();
  await expect(cancelled).rejects.toMatchObject({ code: "CANCELLED" });
});
