// @vitest-environment jsdom
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { toPcm } from "#/platform/pcm/samples";
import { publishModelLoading } from "#/testing/publishModelLoading";
import { labSettings, offlinePipelineFor } from "#/testing/labPipeline";
import { standInFile } from "../../server/files/standInModels";
import type { LinguisticPipeline } from "./contract/pipeline";
import type { PipelineOperation } from "./contract/PipelineOperation";
import type { TranscriptionResult } from "./contract/pipelineExecutor";
import { ModelWarmup } from "./warmup/ModelWarmup";

vi.hoisted(() => {
  process.env.EXPO_PUBLIC_ENV = "Development";
  process.env.EXPO_PUBLIC_TARGET = "android";
});

let server: Server;
let runtime: typeof import("./offlineRuntime");

const store = publishModelLoading();

beforeAll(async () => {
  server = createServer((request, response) => {
    response.setHeader("Access-Control-Allow-Origin", "*");
    response.end(standInFile(request.url!.slice(1)));
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const { port } = server.address() as AddressInfo;
  process.env.EXPO_PUBLIC_MODEL_DOWNLOAD_URL = `http://127.0.0.1:${port}`;
  runtime = await import("./offlineRuntime");
});

afterAll(() => void server.close());

async function open(pipeline: LinguisticPipeline) {
  const heard: [TranscriptionResult, PipelineOperation][] = [];
  const failures: unknown[] = [];
  const executor = runtime.createOfflinePipelineExecutor();
  const session = await executor.initializeSession({
    settings: labSettings(),
    pipeline,
    onTranscription: (...revision) => void heard.push(revision),
    onFailure: (error) => void failures.push(error),
    resolveTranscription: (result) => result,
  });
  return { executor, session, heard, failures };
}

/** 100 ms of noise or silence. */
const sound = (volume: number) =>
  uint8ArrayToBase64(toPcm(Array.from({ length: 1600 }, (_, at) => volume * Math.sin(at / 5))));

const byteCount = (chunks: Uint8Array[]) => chunks.reduce((sum, { length }) => sum + length, 0);

/** The length of the stand-in engine's speech, at 24 kHz. Accents count as letters. */
const speechBytes = (text: string) => text.normalize("NFKD").length * 60 * 48;

it("translates speech and typed texts once the models are installed", async () => {
  const { offlineModelStore, offlineAvailability } = runtime;
  const pipeline = offlinePipelineFor("spoken");
  const before = await offlineAvailability(pipeline);
  expect(before).toMatchObject({ available: false, reason: "offline_modelsRequired" });
  expect(before.missing.map(({ capability }) => capability)).toEqual([
    "transcriber",
    "synthesizer",
    "translator",
  ]);
  await Promise.all(before.missing.map(({ id }) => offlineModelStore.download(id)));
  expect(await offlineAvailability(pipeline)).toEqual({ available: true, missing: [] });

  const spoken = await open(pipeline);
  for (const volume of [0, 0.3, 0.3, 0.3, 0.3, 0.3, 0, 0, 0, 0, 0])
    await spoken.executor.appendAudio(spoken.session, sound(volume));
  await spoken.executor.completeTranscriptionInput(spoken.session);
  expect(spoken.heard.map(([{ text, final }]) => [text, final])).toEqual([
    ["Where", false],
    ["Where does", false],
    ["Where does it", false],
    ["Where does it hurt?", false],
    ["Where does it hurt?", true],
  ]);
  const [result, operation] = spoken.heard.at(-1)!;
  expect(result).toMatchObject({ language: "en-US", offsetMs: 100 });
  const translation = "¿Dónde le duele?";
  expect((await operation.output("translator")).value).toMatchObject({
    text: translation,
    language: "es-ES",
  });
  expect(byteCount(await operation.audio("synthesizer"))).toBe(speechBytes(translation));
  await spoken.executor.cancelSession();

  const typed = await open(offlinePipelineFor("typed"));
  const submit = (inputId: string, language?: string) =>
    typed.executor.submitInput(typed.session, {
      inputId,
      value: { text: "Sí, gracias", language },
    });
  const { languageDetection } = await submit("text").output("languageTextDetector");
  expect(languageDetection?.matchedLanguageCode).toBe("es");
  const answer = submit("sourceSegment", "es-ES");
  expect((await answer.output("translator")).value.text).toBe("Yes, thank you.");
  expect(byteCount(await answer.audio("synthesizer"))).toBe(speechBytes("Yes, thank you."));
  await typed.executor.cancelSession();

  expect([...spoken.failures, ...typed.failures]).toEqual([]);
  expect(store.getState().modelLoading).toEqual({});
  expect(offlineModelStore.catalogue.filter(({ id }) => offlineModelStore.inUse(id))).toEqual([]);
});

it("keeps models loaded for the next session, and unloads them for a removal", async () => {
  const { offlineModelStore, offlineRegistry } = runtime;
  const translator = "small100-int8-litert";
  const warmup = new ModelWarmup(offlineModelStore, offlineRegistry);
  warmup.start(["en-US", "es-ES"]);
  const loaded = () => Object.values(store.getState().modelLoading).map((entry) => entry?.tasks);
  const areReady = (count: number) => () => {
    const tasks = loaded().flatMap((entry) => Object.values(entry ?? {}));
    expect(tasks).toEqual(Array(count).fill("ready"));
  };
  await vi.waitFor(areReady(5));
  const before = loaded();

  const { executor, heard, session } = await open(offlinePipelineFor("spoken"));
  expect(loaded()).toEqual(before);
  await executor.appendAudio(session, sound(0.3));
  await executor.completeTranscriptionInput(session);
  expect(heard.at(-1)?.[0].text).toBe("Where does it hurt?");
  await executor.cancelSession();

  await offlineModelStore.remove(translator);
  areReady(4)();
  await warmup.stop();
  expect(loaded()).toEqual([]);
  await expect(open(offlinePipelineFor("typed"))).rejects.toThrow("offline_modelsRequired");
});
