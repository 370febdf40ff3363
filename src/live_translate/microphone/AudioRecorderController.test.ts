/*
 * Tests the recorder against a scripted room in place of a microphone. Recorders made within one
 * test share its audio ownership, so they can take the audio from each other. The checks compare
 * the chunks heard, the microphones still open and the files left in the recordings folder.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createAudioOwnership } from "#/platform/audioSession/audioSession";
import { files } from "#/platform/files";
import { ScriptedRoom } from "#/testing/ScriptedRoom";
import { AudioRecorderController } from "./AudioRecorderController";
import { recordingsFolder } from "./recordingStorage";

let room: ScriptedRoom;
let createSession: ReturnType<typeof createAudioOwnership>;
const recorder = () => new AudioRecorderController(room.microphone, createSession);
const kept = async () => (await files.list(recordingsFolder)).length;

beforeEach(() => {
  // Only intervals and the date are faked; other timers run for real.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "Date"] });
  room = new ScriptedRoom();
  room.onOpen = async () => {};
  createSession = createAudioOwnership();
});
afterEach(() => {
  room.close();
  vi.useRealTimers();
});
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

it("tells what it hears and leaves a WAV file to whoever stops it", async () => {
  const onChunk = vi.fn();
  const controller = recorder();
  await controller.start({ onChunk, keepsFile: true });
  await pass(100);
  // The refused second start must leave the running recording as it is, which the chunks below
  // confirm.
  await expect(controller.start({ onChunk })).rejects.toThrow("already active");
  await pass(60);
  const recording = await controller.stop();
  // At 32 bytes per millisecond, 100 ms make 3200 bytes. The remaining 60 ms make 1920, handed
  // over by `stop` as a shorter last chunk.
  expect(onChunk.mock.calls.map(([pcm]) => pcm.length)).toEqual([3200, 1920]);
  // The WAV header takes 44 bytes, and the samples are both chunks together: 3200 + 1920.
  expect((await files.read(recording!.filePath)).length).toBe(44 + 5120);
  await recording?.cleanup();
  expect([await controller.stop(), await kept(), room.open]).toEqual([undefined, 0, 0]);
});

it("discards a recording when somebody else takes the audio", async () => {
  const [first, second] = [recorder(), recorder()];
  const onChunk = vi.fn();
  const onInterrupted = vi.fn();
  await first.start({ onChunk, onInterrupted, keepsFile: true });
  // By the time `first.stop` runs, the second recorder has taken the audio and the first has
  // dropped its recording, so there is no file to give.
  const stopped = second.start({ onChunk: () => {}, keepsFile: true }).then(() => first.stop());
  await stopped;
  await pass(100);
  expect([await stopped, onChunk.mock.calls.length, room.open]).toEqual([undefined, 0, 1]);
  expect(onInterrupted).toHaveBeenCalledTimes(1);
  const recording = await second.stop();
  expect(await kept()).toBe(1);
  await recording?.cleanup();
});

it("lets go of a microphone that comes after it was disposed of", async () => {
  const controller = recorder();
  const onChunk = vi.fn();
  // Disposes of the recorder while its microphone is still opening, before there is a running
  // recording to cancel.
  room.onOpen = async () => controller.dispose();
  await expect(controller.start({ onChunk })).rejects.toThrow();
  await pass(100);
  expect([room.open, onChunk.mock.calls.length]).toEqual([0, 0]);
  await expect(controller.start({ onChunk })).rejects.toThrow("disposed");
});

it("passes a refused microphone on, and hears at the next try", async () => {
  const controller = recorder();
  room.onOpen = () => Promise.reject(new Error("denied"));
  // A failed start leaves no running recording behind, or the next one would be refused as already
  // active.
  await expect(controller.start({ onChunk: () => {} })).rejects.toThrow("denied");
  room.onOpen = async () => {};
  await controller.start({ onChunk: () => {} });
  await controller.cancel();
  expect([room.open, await kept()]).toEqual([0, 0]);
});
