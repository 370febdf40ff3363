import { expect, it, vi } from "vitest";
import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { Deferred } from "#/platform/scheduling/Deferred";
import { labSettings, offlinePipelineFor } from "#/testing/labPipeline";
import type { OfflineAdapter, SpeakerSpan } from "../adapters/adapterContract";
import { AdapterRegistry } from "../adapters/AdapterRegistry";
import { offlineAdapterIds as ids } from "../catalogue/adapterIds";
import type { LinguisticPipeline } from "../contract/pipeline";
import type { TranscriptionResult } from "../contract/pipelineExecutor";
import type { PipelineOperation } from "../contract/PipelineOperation";
import type { AudioPacket } from "../inference/inferenceOperations";
import { OfflinePipelineExecutor } from "./OfflinePipelineExecutor";

/** An executor with scripted adapters, and a list of its events. */
function scriptedDevice() {
  const events: string[] = [];
  const heard: AudioPacket[] = [];
  const device = {
    events,
    heard,
    translate: async (text: string) => text.toUpperCase(),
    speakers: async (): Promise<SpeakerSpan[]> => [],
    load: async () => {},
    say: (() => {}) as (result: TranscriptionResult) => void,
    break: (() => {}) as (error: Error) => void,
    revisions: [] as [TranscriptionResult, PipelineOperation][],
  };
  const dispose = async () => void events.push("disposed");
  const adapters: OfflineAdapter[] = [
    {
      capability: "voiceActivityDetector",
      process: async (packet) => ({ ...packet, speech: true }),
      dispose,
    },
    { capability: "diarizer", append: () => device.speakers(), dispose },
    {
      capability: "transcriber",
      start: async (_, onResult, onFailure) => {
        Object.assign(device, { say: onResult, break: onFailure });
        return {
          append: async (packet) => void heard.push(packet),
          pause: async () => {},
          resume: async () => {},
          dispose: async () => {},
        };
      },
      dispose,
    },
    { capability: "translator", translate: (text) => device.translate(text), dispose },
    {
      capability: "synthesizer",
      synthesize: async ({ text, onChunk }) => {
        events.push(`speaks ${text}`);
        onChunk("AAA=");
        onChunk("AAAAAA==");
      },
      dispose,
    },
    {
      capability: "languageTextDetector",
      detect: async () => ({ language: "en", score: 1 }),
      dispose,
    },
  ];
  const registry = new AdapterRegistry(
    Object.fromEntries(
      adapters.map((adapter) => [
        adapter.capability === "diarizer" ? "diarizer" : ids[adapter.capability]!,
        {
          capability: adapter.capability,
          modelIds: [],
          validate: () => {},
          create: async () => {
            await device.load();
            return adapter;
          },
        },
      ]),
    ),
  );
  const executor = new OfflinePipelineExecutor(registry, async () => {
    events.push("leased");
    return { files: {}, release: () => void events.push("released") };
  });
  const open = (pipeline: LinguisticPipeline = offlinePipelineFor("spoken")) =>
    executor.initializeSession({
      settings: labSettings(),
      pipeline,
      onTranscription: (...revision) => void device.revisions.push(revision),
      onFailure: (error) => void events.push(`failed: ${(error as Error).message}`),
      resolveTranscription: (result) => result,
    });
  return Object.assign(device, { executor, open });
}

const said = (revision: number, text: string, final = false): TranscriptionResult => ({
  resultId: "a",
  language: "en-US",
  revision,
  text,
  final,
  offsetMs: 0,
  durationMs: 100,
});

const sound = (bytes: number) => uint8ArrayToBase64(new Uint8Array(bytes));

it("translates only the latest revision, and speaks only final texts", async () => {
  const device = scriptedDevice();
  await device.open();
  const slow = new Deferred<string>();
  device.translate = () => slow.promise;
  device.say(said(1, "good"));
  const overtaken = device.revisions[0]![1];
  device.translate = async (text) => text.toUpperCase();
  device.say(said(3, "good morning"));
  await expect(overtaken.output("translator")).rejects.toThrow("offline_superseded");
  expect(overtaken.cancelled).toBe(true);
  slow.resolve("LATE");

  device.say(said(2, "good mor"));
  device.say(said(4, "good morning"));
  expect(device.revisions).toHaveLength(2);
  const newest = device.revisions[1]![1];
  expect((await newest.output("translator")).value).toMatchObject({
    text: "GOOD MORNING",
    segmentId: "a",
    revision: 3,
  });
  await expect(newest.output("synthesizer")).rejects.toThrow("no output");

  device.say(said(5, "good morning", true));
  const final = device.revisions[2]![1];
  expect((await final.audio("synthesizer")).map(({ length }) => length)).toEqual([2, 4]);
  expect((await final.output("synthesizer")).audioChunkCount).toBe(2);
  expect(device.events.filter((event) => event.startsWith("speaks"))).toEqual([
    "speaks GOOD MORNING",
  ]);
  await device.executor.cancelSession();
});

it("releases everything when a session is cancelled while it opens", async () => {
  const device = scriptedDevice();
  const loaded = new Deferred();
  device.load = () => loaded.promise;
  const opening = device.open();
  const outcome = expect(opening).rejects.toThrow("offline_processingFailed");
  await vi.waitFor(() => expect(device.events).toEqual(["leased"]));
  const closed = device.executor.cancelSession();
  await expect(device.open()).rejects.toThrow("offline_sessionActive");
  loaded.resolve();
  await Promise.all([outcome, closed]);
  expect(device.events.at(-1)).toBe("released");
  expect(device.events.filter((event) => event === "disposed")).toHaveLength(4);
  await device.open();
  await device.executor.cancelSession();
});

it("reports a failure once, stops all work and releases the models", async () => {
  const device = scriptedDevice();
  const session = await device.open();
  device.translate = () => new Promise(() => {});
  device.say(said(1, "good"));
  device.break(new Error("offline_processingTooSlow"));
  device.break(new Error("offline_processingTooSlow"));
  await expect(device.revisions[0]![1].output("translator")).rejects.toThrow("cancelled");
  await device.executor.cancelSession();
  expect(device.events.filter((event) => event !== "disposed")).toEqual([
    "leased",
    "failed: offline_processingTooSlow",
    "released",
  ]);
  await expect(device.executor.appendAudio(session, sound(2))).rejects.toThrow(
    "offline_sessionUnavailable",
  );
});

it("accepts audio in whole samples while it listens, and counts its offset", async () => {
  const device = scriptedDevice();
  const session = await device.open();
  const { executor } = device;
  await executor.appendAudio(session, sound(3200));
  await executor.completeTranscriptionInput(session);
  await expect(executor.appendAudio(session, sound(320))).rejects.toThrow("offline_invalidInput");
  await executor.resumeTranscription(session);
  for (const bytes of [0, 3])
    await expect(executor.appendAudio(session, sound(bytes))).rejects.toThrow(
      "offline_invalidInput",
    );
  await executor.appendAudio(session, sound(320));
  expect(
    device.heard.map(({ offsetMs, durationMs, speech }) => [offsetMs, durationMs, speech]),
  ).toEqual([
    [0, 100, true],
    [100, 10, true],
  ]);
  await executor.cancelSession({ ...session, attemptId: "0" });
  await executor.appendAudio(session, sound(320));
  await executor.cancelSession(session);
});

it.each([
  ["the longest text", "sourceSegment", "a".repeat(50_000), "en-US", undefined],
  ["one letter more", "sourceSegment", "a".repeat(50_001), "en-US", "offline_inputTooLarge"],
  ["a language of neither side", "sourceSegment", "Hej", "sv-SE", "offline_languageUnsupported"],
  ["no language", "sourceSegment", "Hej", undefined, "offline_languageUnsupported"],
])("translates typed text: %s", async (_, inputId, text, language, failure) => {
  const device = scriptedDevice();
  const session = await device.open(offlinePipelineFor("typed"));
  expect(() =>
    device.executor.submitInput(session, { inputId: "translator", value: { text } }),
  ).toThrow("offline_invalidInput");
  const output = device.executor
    .submitInput(session, { inputId, value: { text, language } })
    .output("translator");
  if (failure) await expect(output).rejects.toThrow(failure);
  else expect((await output).value.text).toBe(text.toUpperCase());
  await device.executor.cancelSession();
});

it("reports a speaker that was detected after the text was finished", async () => {
  const device = scriptedDevice();
  const pipeline = offlinePipelineFor("spoken");
  const transcriber = pipeline.stages.find(({ id }) => id === "transcriber")!;
  pipeline.stages.push({
    ...pipeline.stages[0]!,
    id: "who",
    adapter: "diarizer",
    input: transcriber.input,
  });
  transcriber.input = "who";
  const session = await device.open(pipeline);
  device.say(said(1, "good", true));
  await device.revisions[0]![1].audio("synthesizer");
  device.speakers = async () => [
    { speakerId: "Guest-1", offsetMs: 0, durationMs: 30 },
    { speakerId: "Guest-2", offsetMs: 30, durationMs: 70 },
  ];
  await device.executor.appendAudio(session, sound(3200));
  await vi.waitFor(() => expect(device.revisions).toHaveLength(2));
  const [result, operation] = device.revisions[1]!;
  expect(result).toMatchObject({ revision: 2, speakerId: "Guest-2" });
  expect((await operation.output("transcriber")).value.speakerId).toBe("Guest-2");
  await device.executor.cancelSession();
});
