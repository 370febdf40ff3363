/*
 * Runs the transcriber and its session against a scripted model instead of the native one. `start`
 * gives each test a session along with the results and failures it reports. The tests cover how
 * waiting audio is joined, when a session gives up, and how the language of an utterance is chosen
 * from the evidence. Each test sets the answers it needs before it starts a session.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { Deferred } from "#/platform/scheduling/Deferred";
import { publishModelLoading } from "#/testing/publishModelLoading";
import type { TranscriptionResult } from "../contract/pipelineExecutor";
import type { AudioPacket } from "../inference/inferenceOperations";
import { ScriptedInference } from "../inference/ScriptedInference";
import { Parakeet } from "./Parakeet";

/**
 * `vi.mock` is moved above the imports, so the object it returns has to be hoisted as well. It
 * stays the same object, and each test gets a new `inference` in it.
 */
const module = vi.hoisted(() => ({ inference: null as unknown }));
vi.mock("#/platform/inference", () => module);
publishModelLoading();

let scripted: ScriptedInference;
beforeEach(() => {
  scripted = new ScriptedInference();
  scripted.answers.resume = () => [];
  module.inference = scripted;
});

const english = { cultureCode: "en-US", translationCode: "en" };
const spanish = { cultureCode: "es-ES", translationCode: "es" };

/**
 * The languages are two sides by default, which makes the transcriber consult the detector.
 * Failures are kept as messages only.
 */
async function start(languages = [english, spanish]) {
  const results: TranscriptionResult[] = [];
  const failures: string[] = [];
  const adapter = new Parakeet({ files: {}, signal: new AbortController().signal });
  const session = await adapter.start(
    languages,
    (result) => void results.push(result),
    ({ message }) => void failures.push(message),
  );
  return { adapter, session, results, failures };
}

/**
 * Silent samples at 32 bytes per ms: 100 ms become 3,200 zero bytes. The session refuses packets
 * whose length and duration disagree.
 */
const packet = (offsetMs: number, durationMs: number, speech = true): AudioPacket => ({
  pcm: uint8ArrayToBase64(new Uint8Array(durationMs * 32)),
  offsetMs,
  durationMs,
  speech,
});

it("joins speech that has waited, but not silence", async () => {
  const busy = new Deferred<string>();
  const asked: number[][] = [];
  scripted.answers.append = ({ offsetMs, durationMs }: AudioPacket) => {
    asked.push([offsetMs, durationMs]);
    // Only the first request is held back, so the packets after it pile up in the queue.
    return asked.length === 1 ? busy.promise : "[]";
  };
  scripted.answers.pause = () => [];
  const { adapter, session } = await start();
  // The packet at 0 is sent at once and alone. Those at 100 and 200 wait and are joined. The one
  // at 300 is silence, which also keeps 400 apart, and 600 leaves a gap after 500.
  for (const [offset, speech] of [[0], [100], [200], [300, false], [400], [600]] as [
    number,
    boolean?,
  ][])
    await session.append(packet(offset, 100, speech));
  // Not awaited yet, because the pause waits behind audio that is held up by `busy`.
  const end = session.pause();
  await expect(session.append(packet(700, 100))).rejects.toThrow("offline_invalidInput");
  busy.resolve("[]");
  await end;
  expect(asked).toEqual([
    [0, 100],
    [100, 200],
    [300, 100],
    [400, 100],
    [600, 100],
  ]);
  await adapter.dispose();
});

it("fails when more than 30 s of audio wait, and rejects a pending pause", async () => {
  // A model that never answers keeps all audio pending.
  scripted.answers.append = () => new Promise(() => {});
  const { session, failures } = await start();
  await session.append(packet(0, 15_000));
  // Brings the pending audio to exactly 30 s, which is still accepted.
  await session.append(packet(15_000, 15_000));
  const end = session.pause();
  // The expectation is attached before the failure occurs, so that the rejection of the pause
  // doesn't count as unhandled.
  const told = expect(end).rejects.toThrow("offline_processingTooSlow");
  // Accepts audio again while the pause is still pending.
  void session.resume().catch(() => {});
  await expect(session.append(packet(30_000, 1))).rejects.toThrow("offline_processingTooSlow");
  await told;
  await expect(session.pause()).rejects.toThrow("offline_processingTooSlow");
  // Several calls were rejected, but the failure is told once.
  expect(failures).toEqual(["offline_processingTooSlow"]);
});

// Each case gives the chosen languages, the detector's evidence and the expected outcome. The
// first has no evidence because a single language is taken without asking the detector. A score of
// 0.7 is too low, and 0.9 is not enough when another language has 0.85.
it.each([
  ["one language alone", [spanish], undefined, { language: "es-ES" }],
  [
    "a side's",
    undefined,
    { language: "es", score: 0.9 },
    { language: "es-ES", languageUncertain: false },
  ],
  [
    "an unsure one",
    undefined,
    { language: "es", score: 0.7 },
    { language: "", languageUncertain: true },
  ],
  [
    "two about as likely",
    undefined,
    { language: "es", score: 0.9, alternatives: [{ language: "pt", score: 0.85 }] },
    { language: "", languageUncertain: true },
  ],
  [
    "that of neither side",
    undefined,
    { language: "sv", score: 1 },
    { language: "", languageUncertain: false, detectedLanguage: "sv" },
  ],
  [
    "that of both sides",
    [english, { cultureCode: "en-GB", translationCode: "en" }],
    { language: "en", score: 1 },
    { language: "", languageUncertain: false },
  ],
])("determines the language of an utterance: %s", async (_, languages, evidence, expected) => {
  scripted.answers.detect = () => evidence;
  // The language `??` shows that the session's result carries the resolved language and not the
  // model's.
  scripted.answers.pause = () => [
    {
      resultId: "1",
      revision: 1,
      text: "Sí",
      language: "??",
      final: true,
      offsetMs: 0,
      durationMs: 100,
    },
  ];
  const { adapter, session, results } = await start(languages);
  await session.pause();
  const { language, languageUncertain, detectedLanguage } = results[0]!;
  // `toEqual` ignores undefined properties, so the cases may leave out fields that aren't set.
  expect({ language, languageUncertain, detectedLanguage }).toEqual(expected);
  expect(results[0]!.latencies?.transcriptionFirstUse).toBe(true);
  // Starts a second turn, for which the time to load the model must no longer be reported.
  await session.resume();
  await session.pause();
  expect(results[1]!.latencies).toMatchObject({
    transcriptionFirstUse: false,
    transcriptionLoadMs: 0,
  });
  await adapter.dispose();
});
