/*
 * Drives the speech adapter with a scripted inference engine in place of the native one. `speaker`
 * puts a fresh engine into the mocked platform module and answers its "synthesize" operation with
 * the given function. That function returns text as base64, which `heard` collects decoded, so a
 * test can compare words instead of audio.
 */
import { afterEach, expect, it, vi } from "vitest";
import { publishModelLoading } from "#/testing/publishModelLoading";
import { ScriptedInference } from "../inference/ScriptedInference";
import { Supertonic } from "./Supertonic";

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factory needs this object to exist
 * by then.
 */
const module = vi.hoisted(() => ({ inference: null as unknown }));
vi.mock("#/platform/inference", () => module);
publishModelLoading();
afterEach(() => void vi.useRealTimers());

function speaker(synthesize: (text: string) => unknown) {
  const scripted = new ScriptedInference();
  module.inference = scripted;
  scripted.answers.synthesize = ({ text }: { text: string }) => synthesize(text);
  const heard: string[] = [];
  const { signal } = new AbortController();
  const adapter = new Supertonic({ files: {}, signal });
  const speak = (text: string) =>
    adapter.synthesize(
      { text, language: "en-US", onChunk: (chunk) => void heard.push(atob(chunk)) },
      signal,
    );
  return { scripted, heard, adapter, speak };
}

it("speaks a text in order, and splits chunks that are too long", async () => {
  const { heard, speak } = speaker((text) => {
    // "It hurts here." has 14 characters and is refused, so the adapter plans it again with at
    // most 7 per piece.
    if (text.length > 9) throw new Error("offline_outputTooLarge");
    // Padding to 10 bytes keeps the count even. The 5 bytes of "hurts" alone would be rejected as
    // broken 16-bit audio.
    return [btoa(text.padEnd(10))];
  });
  await speak("It hurts here. Yes! No?");
  expect(heard.map((piece) => piece.trim())).toEqual(["It", "hurts", "here.", "Yes!", "No?"]);
});

it("gives up a chunk after two minutes, and stops at once when it is disposed", async () => {
  vi.useFakeTimers();
  const slow = speaker(() => new Promise(() => {}));
  // The expectation is attached before the clock moves, so the rejection never goes unhandled.
  const tooSlow = expect(slow.speak("Yes.")).rejects.toThrow("offline_processingTooSlow");
  await vi.advanceTimersByTimeAsync(120_000);
  await tooSlow;
  expect(slow.scripted.calls.at(-1)).toMatch(/^cancel supertonic/);

  const left = speaker(() => new Promise(() => {}));
  const cancelled = expect(left.speak("Yes.")).rejects.toThrow("offline_cancelled");
  await vi.advanceTimersByTimeAsync(10);
  void left.adapter.dispose();
  await cancelled;
});
