/*
 * Checks how sound is cut into blocks and matched with verdicts, what a reset discards, and when
 * the backlog counts as too long. The fake detector holds each answer back until `answerNext`, so
 * a test can act while a block is being examined.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { base64ToUint8Array } from "#/platform/pcm/base64";
import { SpeechActivityCapture, type SpeechDetector } from "./SpeechActivityCapture";

let answer: (() => void)[];
let handedOn: [number, boolean | undefined][];
let failures: unknown[];
let capture: SpeechActivityCapture;

/** Reports a block as speech if it begins with a 1, once the test lets it answer. */
const detector: SpeechDetector = {
  process: ({ pcm }) =>
    new Promise((resolve) =>
      answer.push(() => resolve({ speech: base64ToUint8Array(pcm)[0] === 1 })),
    ),
  dispose: async () => {},
};
beforeEach(() => {
  answer = [];
  handedOn = [];
  failures = [];
  capture = new SpeechActivityCapture(detector, {
    onChunk: (chunk, speech) => handedOn.push([chunk.length, speech]),
    onFailure: (error) => failures.push((error as Error).message),
  });
});
const answerNext = async () => {
  await vi.waitFor(() => expect(answer).not.toEqual([]));
  answer.shift()!();
  await Promise.resolve();
};

it("hands on what is heard in blocks, each with its verdict, but nothing from before a reset", async () => {
  // 1500 + 600 = 2100 bytes make two blocks of 1024 and leave 52. The second block begins at byte
  // 1024, still among the ones, so both count as speech.
  capture.accept(new Uint8Array(1500).fill(1));
  capture.accept(new Uint8Array(600));
  await answerNext();
  await answerNext();
  await vi.waitFor(() => expect(handedOn).toHaveLength(2));
  expect(handedOn).toEqual([
    [1024, true],
    [1024, true],
  ]);
  capture.accept(new Uint8Array(2048).fill(1));
  capture.reset();
  // The first answer below belongs to a block from before the reset and is dropped. Only the
  // second, for these zeros, is handed on.
  capture.accept(new Uint8Array(1024));
  await answerNext();
  await answerNext();
  await vi.waitFor(() => expect(handedOn).toHaveLength(3));
  expect(handedOn[2]).toEqual([1024, false]);
});

it("gives up when the device is half a minute behind", () => {
  // No answer ever comes. After 30 rounds 937 whole blocks wait, 959,488 bytes, just within the
  // limit; the 31st round exceeds it.
  for (let second = 0; second < 31; second += 1) capture.accept(new Uint8Array(32_000));
  expect(failures).toEqual(["offline_processingTooSlow"]);
});
