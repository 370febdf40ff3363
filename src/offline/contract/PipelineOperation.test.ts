import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { PipelineOperation } from "./PipelineOperation";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function begin() {
  const owner = { onCancel: vi.fn(), onFinished: vi.fn() };
  return Object.assign(new PipelineOperation("a", owner), owner);
}
const sound = (bytes: number) => uint8ArrayToBase64(new Uint8Array(bytes));
const output = (stageId: string, audioChunkCount = 0) => ({
  stageId,
  audioChunkCount,
  value: { text: stageId },
});

it("gives callers the outputs that arrived, and an error for the others", async () => {
  const operation = begin();
  const early = [operation.output("translator"), operation.output("translator")];
  const never = operation.output("detector");
  operation.acceptOutput(output("translator"));
  expect((await Promise.all(early)).map(({ stageId }) => stageId)).toEqual([
    "translator",
    "translator",
  ]);
  const speech = operation.audio("voice");
  operation.appendAudio("voice", 0, sound(2));
  operation.appendAudio("voice", 0, sound(6));
  operation.appendAudio("voice", 1, sound(4));
  const result = { operationId: "a", outputs: [output("translator"), output("voice", 2)] };
  operation.complete(result);
  expect((await speech).map(({ length }) => length)).toEqual([2, 4]);
  await expect(never).rejects.toThrow("Requested stage produced no output");
  await expect(operation.audio("translator")).rejects.toThrow("No playable audio received");

  operation.cancel();
  await expect(operation.audio("voice")).rejects.toThrow("Linguistic work cancelled");
  vi.runAllTimers();
  expect(operation.onCancel).not.toHaveBeenCalled();
  expect(operation.onFinished).toHaveBeenCalledOnce();
});

it.each<[string, (operation: PipelineOperation) => void]>([
  ["Invalid audio sequence", (operation) => operation.appendAudio("voice", 1.5, sound(2))],
  ["Audio stream is incomplete", (operation) => operation.appendAudio("voice", 2, sound(2))],
  ["Invalid PCM16 audio", (operation) => operation.appendAudio("voice", 1, sound(3))],
  ["Invalid PCM16 audio", (operation) => operation.appendAudio("voice", 1, "")],
  ["Invalid pipeline result", (operation) => operation.complete({ operationId: "b", outputs: [] })],
  [
    "Audio stream is incomplete",
    (operation) => operation.complete({ operationId: "a", outputs: [output("voice", 2)] }),
  ],
  ["Missing audio output", (operation) => operation.complete({ operationId: "a", outputs: [] })],
])("refuses incomplete results: %s", (message, spoil) => {
  const operation = begin();
  operation.appendAudio("voice", 0, sound(2));
  expect(() => spoil(operation)).toThrow(message);
  expect(operation.onFinished).not.toHaveBeenCalled();
  operation.cancel();
});

it("stops the work after a cancellation or a timeout", async () => {
  const left = begin();
  const listener = new AbortController();
  const speech = left.audio("voice", listener.signal);
  listener.abort();
  await expect(speech).rejects.toThrow("Linguistic work cancelled");
  expect(left.onCancel).toHaveBeenCalledOnce();

  const late = begin();
  const text = late.output("translator");
  vi.advanceTimersByTime(30_000);
  await expect(text).rejects.toThrow("Linguistic operation timed out");
  expect(late.onCancel).toHaveBeenCalledOnce();
  expect(late.cancelled).toBe(false);
});
