import { beforeEach, expect, it, vi } from "vitest";
import { ScriptedMicrophone } from "#/platform/audioCapture/ScriptedMicrophone";
import { createAudioOwnership } from "#/platform/audioSession/audioSession";
import { files } from "#/platform/files";
import { AudioRecorderController } from "./AudioRecorderController";
import { recordingsFolder } from "./recordingStorage";

let microphone: ScriptedMicrophone;
let createSession: ReturnType<typeof createAudioOwnership>;
const recorder = () => new AudioRecorderController(microphone, createSession);
const kept = async () => (await files.list(recordingsFolder)).length;

beforeEach(() => {
  microphone = new ScriptedMicrophone();
  createSession = createAudioOwnership();
});

it("tells what it hears and leaves a WAV file to whoever stops it", async () => {
  const onChunk = vi.fn();
  const controller = recorder();
  await controller.start({ onChunk, keepsFile: true });
  microphone.hear(100, 0.1);
  await expect(controller.start({ onChunk })).rejects.toThrow("already active");
  microphone.hear(50, 0.1);
  const recording = await controller.stop();
  expect(onChunk.mock.calls.map(([pcm]) => pcm.length)).toEqual([3200, 1600]);
  expect((await files.read(recording!.filePath)).length).toBe(44 + 4800);
  await recording?.cleanup();
  expect([await controller.stop(), await kept(), microphone.open]).toEqual([undefined, 0, 0]);
});

it("discards a recording when somebody else takes the audio", async () => {
  const [first, second] = [recorder(), recorder()];
  const onChunk = vi.fn();
  const onInterrupted = vi.fn();
  await first.start({ onChunk, onInterrupted, keepsFile: true });
  const stopped = second.start({ onChunk: () => {}, keepsFile: true }).then(() => first.stop());
  await stopped;
  microphone.hear(100, 0.1);
  expect([await stopped, onChunk.mock.calls.length, microphone.open]).toEqual([undefined, 0, 1]);
  expect(onInterrupted).toHaveBeenCalledTimes(1);
  const recording = await second.stop();
  expect(await kept()).toBe(1);
  await recording?.cleanup();
});

it("lets go of a microphone that comes after it was disposed of", async () => {
  const controller = recorder();
  const onChunk = vi.fn();
  microphone.onStart = async () => controller.dispose();
  await controller.start({ onChunk });
  microphone.hear(100, 0.1);
  await vi.waitFor(() => expect(microphone.open).toBe(0));
  expect(onChunk).not.toHaveBeenCalled();
  await expect(controller.start({ onChunk })).rejects.toThrow("disposed");
});

it("passes a refused microphone on, and hears at the next try", async () => {
  const controller = recorder();
  microphone.onStart = () => Promise.reject(new Error("denied"));
  await expect(controller.start({ onChunk: () => {} })).rejects.toThrow("denied");
  microphone.onStart = async () => {};
  await controller.start({ onChunk: () => {} });
  await controller.cancel();
  expect([microphone.open, await kept()]).toEqual([0, 0]);
});
