/*
 * Checks that WAV bytes become samples as they arrive, and how a speech stream plays, stores,
 * fails and gives way to another voice. `setUp` wires a fake response body and a fake sound output
 * into a real stream, and hands each test controls for both sides. A test starts `play`, waits
 * with `settle` until the request has been sent, and then drives the body step by step.
 */
import { expect, it, vi } from "vitest";
import { toWav } from "#/platform/pcm/wav";
import { ScriptedPlayback } from "#/platform/audioPlayback/ScriptedPlayback";
import { isStreamingTtsCancellation } from "#/platform/speechStream/cancellation";
import { createVoice } from "#/platform/voice/voice";
import { createSpeechStream } from "./createSpeechStream";
import { WavReader } from "#/platform/pcm/WavReader";

const settle = () => new Promise<void>((resolve) => setTimeout(resolve, 0));
/**
 * Four 16-bit little-endian samples: the bytes 0, 0x40 are 0x4000 or 16384, and 16384 / 32768
 * gives 0.5, while 0xc000 is -16384 and gives -0.5.
 */
const pcm = Uint8Array.from([0, 0x40, 0, 0xc0, 0, 0x20, 0, 0xe0]);
const samples = [0.5, -0.5, 0.25, -0.25];

it("reads the samples however the bytes are split, and ignores what follows them", () => {
  const wav = toWav([pcm]);
  const withTrailer = Uint8Array.from([...wav, ...new TextEncoder().encode("LIST")]);
  // The input has 44 header bytes, 8 sample bytes and 4 trailer bytes. A step of 45 ends inside
  // the first sample, so the reader has to carry a byte over; 100 delivers everything at once.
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
  const files = new ScriptedPlayback();
  const voice = createVoice();
  let connection!: ReadableStreamDefaultController<Uint8Array>;
  let silence = () => {};
  // Each request replaces `connection`, so `arrive`, `close` and `cut` act on the latest body and
  // need a request to have been sent.
  const send = vi.fn(async () => {
    const body = new ReadableStream<Uint8Array>({ start: (opened) => void (connection = opened) });
    return { ok: true, status: 200, body } as unknown as Response;
  });
  const stop = vi.fn();
  const stream = createSpeechStream({
    open: async () => ({
      write: (piece) => void heard.push(...piece),
      // Stays pending until `end` is called. Before `finish` has run, `end` does nothing.
      finish: () => new Promise((resolve) => (silence = resolve)),
      stop,
    }),
    play: files.play,
  });
  const onStarted = vi.fn();
  const keep = vi.fn(async (sound: Uint8Array) => `kept ${sound.length}`);
  const describeRequest = async () => ({ endpoint: "/", headers: {}, body: "" });
  return {
    heard,
    files,
    voice,
    keep,
    onStarted,
    stop,
    play: () =>
      stream.play(
        {
          request: { send, describe: describeRequest },
          cacheKey: "a",
          playbackId: "driver",
          speed: 1,
          onStarted,
          keep,
        },
        voice.take(),
      ),
    arrive: async (bytes: Uint8Array) => (connection.enqueue(bytes), settle()),
    close: async () => (connection.close(), settle()),
    cut: async () => (connection.error(new TypeError("network")), settle()),
    end: () => silence(),
  };
}

it("plays from the first bytes on, and stores the speech once it is complete", async () => {
  const speech = setUp();
  const playing = speech.play();
  await settle();
  const wav = toWav([pcm]);
  // 48 bytes are the 44 of the header plus two samples of 2 bytes each.
  await speech.arrive(wav.slice(0, 48));
  expect(speech.heard).toEqual(samples.slice(0, 2));
  expect(speech.onStarted).toHaveBeenCalledTimes(1);
  await speech.arrive(wav.slice(48));
  // All bytes are there by now, but the stream waits for the end of the body before it stores
  // them.
  expect(speech.keep).not.toHaveBeenCalled();
  await speech.close();
  expect(speech.keep).toHaveBeenCalledWith(wav);
  speech.end();
  expect(await playing).toEqual({ generated: true });
  expect(speech.heard).toEqual(samples);
});

it("plays other formats only when they are complete", async () => {
  const bytes = new TextEncoder().encode("ID3 and so on, twelve bytes at least");
  const speech = setUp();
  const playing = speech.play();
  await settle();
  await speech.arrive(bytes);
  await speech.arrive(bytes);
  expect(speech.files.heard).toEqual([]);
  await speech.close();
  // Two pieces of 36 bytes give "kept 72": the file player gets the source that `keep` returned,
  // not the bytes.
  expect(speech.files.heard).toEqual([`kept ${2 * bytes.length}`]);
  speech.files.end();
  expect(await playing).toEqual({ generated: true });
});

it("stores nothing when the connection breaks or another voice takes over", async () => {
  const speech = setUp();
  // The expectation is attached before the break, so that the rejection already has a handler when
  // it comes.
  const cut = expect(speech.play()).rejects.toThrow("network");
  await settle();
  await speech.arrive(toWav([pcm]));
  await speech.cut();
  await cut;
  expect(speech.stop).toHaveBeenCalledTimes(1);

  const cancelled = expect(speech.play()).rejects.toSatisfy(isStreamingTtsCancellation);
  await settle();
  // Taking the voice again ends the turn that `play` was given.
  speech.voice.take();
  await cancelled;
  await speech.arrive(toWav([pcm]));
  expect(speech.keep).not.toHaveBeenCalled();
});
