/*
 * Drives the executor over a scripted hub connection and a fake clock. Each test opens a session,
 * lets the hub speak as the backend would through `say`, and compares the messages sent with what
 * reached the session's callbacks. These callbacks write to shared variables that are reset before
 * each test. `session` must be assigned from `open` before `say` is used, since `say` copies the
 * session's identity into the event.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { SessionIdentity, TranscriptionResult } from "#/offline/contract/pipelineExecutor";
import type { PipelineOperation } from "#/offline/contract/PipelineOperation";
import { wait } from "#/platform/scheduling/wait";
import { labSettings } from "#/testing/labPipeline";
import { ScriptedHubConnection } from "#/testing/ScriptedHubConnection";
import { onlinePipeline } from "../pipelines/conversationPipeline";
import { OnlinePipelineExecutor } from "./OnlinePipelineExecutor";

const swedish = { name: "Swedish", cultureCode: "sv-SE", translationCode: "sv" };
const settings = labSettings(swedish);
const [english] = settings.languagePair;

let hub: ScriptedHubConnection;
let executor: OnlinePipelineExecutor;
/**
 * Each transcription comes with its operation, through which a test can ask for later outputs such
 * as the translation.
 */
let heard: [TranscriptionResult, PipelineOperation][];
let failures: string[];
let isLineSilent: boolean;
let session: SessionIdentity;
let unreachable: string | undefined;

/**
 * Resolves to the identity of the session. The callbacks only record, so a test can check both
 * what was reported and how often.
 */
function open(input: "typed" | "spoken") {
  return executor.initializeSession({
    settings,
    pipeline: onlinePipeline(settings, input),
    onTranscription: (...result) => heard.push(result),
    onFailure: (error) => failures.push((error as Error).message),
    onSilence: (isSilent) => (isLineSilent = isSilent),
    resolveTranscription: (result) => result,
  });
}
beforeEach(() => {
  vi.useFakeTimers();
  hub = new ScriptedHubConnection();
  heard = [];
  failures = [];
  isLineSilent = false;
  unreachable = undefined;
  // Both arguments are functions that read the variables when called, so a test can still change
  // `unreachable` after the executor exists.
  executor = new OnlinePipelineExecutor(
    async () => hub,
    () => unreachable,
  );
});
// The session is cancelled while the fake clock is still in place. A test that ends with an open
// session must therefore leave a hub that answers without the clock being advanced.
afterEach(async () => {
  await executor.cancelSession();
  vi.useRealTimers();
});

type Message = Record<string, unknown> & { input?: { operationId: string } };
/**
 * Each sent entry is a pair, of which only the second part, the message, matters here.
 */
const messages = () => hub.sent.map(([, message]) => message as Message);
/**
 * The event is spread last, so a test can override the identity, for instance with another
 * `attemptId`.
 */
const say = (event: object) =>
  hub.say("LinguisticEvent", { ...session, pipelineId: "lab-online", ...event });
const text = (stageId: string, value: object) => ({
  type: "output",
  stageId,
  output: { stageId, value, audioChunkCount: 0 },
});
const utterance = { text: "Hi", language: "en-US", segmentId: "s", revision: 1, final: true };
/**
 * A spoken text needs its place in the audio. `utterance` lacks it on purpose and serves as the
 * invalid case further down.
 */
const spoken = { ...utterance, offsetMs: 0, durationMs: 200 };

it("announces the pipeline as the backend runs it, and brings what comes of a text", async () => {
  session = await open("typed");
  const code = ({ cultureCode, translationCode }: typeof english) => ({
    cultureCode,
    translationCode,
  });
  const [en, sv] = [code(english), code(swedish)];
  expect(messages()).toEqual([
    {
      type: "initialize",
      protocolVersion: 1,
      ...session,
      pipelineId: "lab-online",
      pipeline: {
        id: "lab-online",
        version: 1,
        inputs: ["text", "sourceSegment", "replay"].map((id) => ({ id, type: "text" })),
        stages: [
          {
            id: "languageTextDetector",
            input: "text",
            adapter: "azure-text-language-detector-v1",
            languagePair: [en, sv],
          },
          {
            id: "translator",
            input: "sourceSegment",
            adapter: "azure-translator-v1",
            directions: [
              { source: en, target: sv },
              { source: sv, target: en },
            ],
          },
          { id: "synthesizer", input: "translator", adapter: "azure-synthesizer-v1" },
          { id: "replaySynthesizer", input: "replay", adapter: "azure-synthesizer-v1" },
        ],
        outputs: ["languageTextDetector", "translator", "synthesizer", "replaySynthesizer"],
      },
    },
  ]);

  const operation = executor.submitInput(session, { inputId: "replay", value: { text: "Hej" } });
  // The executor chooses the operation's id, so the answers have to take it from the message sent.
  // Index 0 holds "initialize", index 1 the submitted input.
  const { operationId } = messages()[1]!.input!;
  say({ type: "audio", operationId, stageId: "replaySynthesizer", sequence: 0, data: btoa("ab") });
  // The count of 1 matches the single piece of audio sent above, with sequence 0. Its data, the
  // base64 form of "ab", comes back as the bytes 97 and 98.
  const output = { stageId: "replaySynthesizer", value: { text: "Hej" }, audioChunkCount: 1 };
  say({ type: "complete", operationId, result: { operationId, outputs: [output] } });
  expect(await operation.audio("replaySynthesizer")).toEqual([Uint8Array.of(97, 98)]);
});

it("holds back no speech on a slow line, but doesn't flood it either", async () => {
  session = await open("spoken");
  const { onSend } = hub;
  const answers: (() => void)[] = [];
  // Keeps each send unanswered until the test calls the collected function.
  hub.onSend = () => new Promise((resolve) => answers.push(() => resolve(null)));
  const speaking = (async () => {
    for (let piece = 0; piece < 310; piece += 1) await executor.appendAudio(session, "AAA=");
  })();
  await vi.advanceTimersByTimeAsync(100);
  // Of 310 pieces, 300 are under way without an answer; the next one waits until there is room.
  expect(answers).toHaveLength(300);
  // Restored before the answers are given, so the remaining ten pieces are answered directly
  // instead of being collected again.
  hub.onSend = onSend;
  for (const answer of answers) answer();
  await speaking;
  expect(messages().at(-1)).toMatchObject({ type: "audio", sequence: 309 });
});

it("numbers the audio over all turns, and hears each text once", async () => {
  session = await open("spoken");
  await executor.completeTranscriptionInput(session);
  await executor.resumeTranscription(session);
  await executor.appendAudio(session, "AAA=");
  await executor.appendAudio(session, "AAA=");
  await executor.completeTranscriptionInput(session);
  // `lastSequence` is -1 as long as no audio was sent. Numbering starts at 0 and isn't reset by a
  // pause, so the second pause names 1 as the last piece.
  expect(messages().slice(1)).toMatchObject([
    { type: "inputPaused", lastSequence: -1 },
    { type: "inputResumed" },
    { type: "audio", sequence: 0 },
    { type: "audio", sequence: 1 },
    { type: "inputPaused", lastSequence: 1 },
  ]);
  // Of these three events only the second is heard: the first belongs to another attempt, and the
  // third repeats the same segment and revision.
  say({ ...text("transcriber", spoken), operationId: "1", attemptId: "other" });
  say({ ...text("transcriber", spoken), operationId: "1" });
  say({ ...text("transcriber", spoken), operationId: "1" });
  expect(heard).toHaveLength(1);
  say({ ...text("translator", { text: "Hej", language: "sv-SE" }), operationId: "1" });
  expect((await heard[0]![1].output("translator")).value.text).toBe("Hej");
});

it("tells work that was overtaken from work that failed", async () => {
  session = await open("spoken");
  say({ ...text("transcriber", spoken), operationId: "1" });
  say({ ...text("transcriber", spoken), operationId: "2" });
  // This code marks the operation as cancelled, while any other, like "x" below, leaves
  // `cancelled` false. A failure for an unknown operation is ignored.
  say({ type: "failure", operationId: "1", code: "operation_superseded" });
  say({ type: "failure", operationId: "2", code: "x" });
  say({ type: "failure", operationId: "gone", code: "x" });
  expect(heard.map(([, { cancelled }]) => cancelled)).toEqual([true, false]);
  // Failures that name an operation stay with it and don't end the session.
  expect(failures).toEqual([]);
});

it("holds nobody up whose hub works at once and answers late", async () => {
  session = await open("spoken");
  const { onSend } = hub;
  // Each send is answered only after 25 seconds, though the hub goes on delivering events
  // meanwhile.
  hub.onSend = () => wait(25_000);
  await executor.appendAudio(session, "AAA=");
  const pausing = executor.completeTranscriptionInput(session);
  await vi.advanceTimersByTimeAsync(3000);
  // Pausing is done within three seconds, long before the hub's answer, so the next turn isn't
  // held up.
  await pausing;
  await executor.resumeTranscription(session);
  await vi.advanceTimersByTimeAsync(6000);
  say({ ...text("transcriber", spoken), operationId: "1" });
  await vi.advanceTimersByTimeAsync(20_000);
  // After 29 seconds in all, the text heard at nine seconds has kept the line from counting as
  // silent or lost. One comparison covers both: the flag is false and no failure follows it.
  expect([isLineSilent, ...failures]).toEqual([false]);
  // The session is still open, and `afterEach` cancels it without advancing the clock, so the hub
  // must answer directly again.
  hub.onSend = onSend;
});

it("tells after five seconds that nothing comes, and gives up after thirty", async () => {
  session = await open("spoken");
  hub.onSend = () => new Promise(() => {});
  await executor.appendAudio(session, "AAA=");
  await vi.advanceTimersByTimeAsync(4900);
  expect(isLineSilent).toBe(false);
  await vi.advanceTimersByTimeAsync(100);
  expect([isLineSilent, ...failures]).toEqual([true]);
  // Any sign from the hub clears the silence, but the audio sent remains unanswered. The session
  // therefore still fails 30 seconds after that send: 5 before this event and 25 after it.
  say({ ...text("transcriber", spoken), operationId: "1" });
  expect(isLineSilent).toBe(false);
  await vi.advanceTimersByTimeAsync(25_000);
  expect(failures).toEqual(["Connection lost. Start or submit again."]);
});

it("tells it, too, when a text was taken and nothing comes of it", async () => {
  session = await open("typed");
  // No output for "a" ever comes, so its promise is caught here to avoid an unhandled rejection.
  executor
    .submitInput(session, { inputId: "text", value: { text: "Hi" } })
    .output("a")
    .catch(() => {});
  await vi.advanceTimersByTimeAsync(10_000);
  expect(isLineSilent).toBe(true);
  const { operationId } = messages()[1]!.input!;
  // Completing the operation, even without outputs, ends the wait: the flag clears and stays clear
  // for the next 15 seconds.
  say({ type: "complete", operationId, result: { operationId, outputs: [] } });
  await vi.advanceTimersByTimeAsync(15_000);
  expect(isLineSilent).toBe(false);
});

describe("the session ends", () => {
  const invalid = "Invalid or incomplete online result";
  // Each case is a function, run only after the session was opened, so that `say` uses the current
  // identity. A failure or cancellation without an operation concerns the whole session. In the
  // last case the speech starts at sequence 1 where 0 is due.
  it.each<[string, () => void, string]>([
    ["when the line is lost", () => hub.close(), "Connection lost. Start or submit again."],
    [
      "when the network is gone",
      () => {
        // Set before the line closes, as the given reason then takes the place of the general
        // message.
        unreachable = "You seem to be offline.";
        hub.close();
      },
      "You seem to be offline.",
    ],
    [
      "when the backend gives up",
      () => say({ type: "failure", code: "x" }),
      "Cloud processing failed. Start or submit again.",
    ],
    [
      "when the backend ends it, naming no operation",
      () => say({ type: "cancelled", operationId: null, code: "x" }),
      "Cloud processing failed. Start or submit again.",
    ],
    [
      "at a text without its place in the audio",
      () => say({ ...text("transcriber", utterance), operationId: "2" }),
      invalid,
    ],
    [
      "at a gap in the speech",
      () =>
        say({ type: "audio", operationId: "1", stageId: "synthesizer", sequence: 1, data: "AAA=" }),
      invalid,
    ],
  ])("%s, and says so once", async (_case, happen, failure) => {
    session = await open("spoken");
    say({ ...text("transcriber", spoken), operationId: "1" });
    happen();
    // Closing once more after the end must not add a second failure.
    hub.close();
    expect(failures).toEqual([failure]);
    // Work that was still pending is rejected with the reason the session ended, whereas new audio
    // afterwards is refused as cancelled.
    await expect(heard[0]![1].output("translator")).rejects.toThrow(failure);
    await expect(executor.appendAudio(session, "AAA=")).rejects.toThrow(
      "Linguistic work cancelled",
    );
  });

  it("when nobody answers any more", async () => {
    session = await open("spoken");
    hub.onSend = () => new Promise(() => {});
    // No input is sent here, so the session ends without any audio or text waiting for an answer,
    // and with a message other than that of a lost connection.
    await vi.advanceTimersByTimeAsync(61_000);
    expect(failures).toEqual(["Interaction lease lost"]);
  });

  it("soon when the user leaves, even on a dead line, and the next one can open", async () => {
    session = await open("spoken");
    const { onSend } = hub;
    hub.onSend = () => new Promise(() => {});
    const isClosed = vi.fn();
    // On a dead line `cancelSession` rejects, so the mock counts how often that happened. One call
    // within four seconds shows that leaving doesn't wait for an answer.
    executor.cancelSession(session).catch(isClosed);
    await vi.advanceTimersByTimeAsync(4000);
    expect([isClosed.mock.calls.length, messages().at(-1)?.type]).toEqual([1, "cancelSession"]);
    hub.onSend = onSend;
    session = await open("typed");
    // Leaving on purpose isn't reported as a failure, and neither is the unanswered farewell.
    expect(failures).toEqual([]);
  });
});

it("opens nothing after it was cancelled meanwhile, and says why it can't", async () => {
  let start = () => {};
  // Holds the connection in its start until the test calls `start`, which leaves time to cancel in
  // between.
  hub.onStart = () => new Promise((resolve) => (start = resolve));
  const opened = open("spoken");
  // The expectation is attached before the cancellation, so the rejection is already handled when
  // it occurs.
  const refused = expect(opened).rejects.toThrow("Linguistic work cancelled");
  await vi.waitFor(() => expect(hub.state).toBe("Connecting"));
  await executor.cancelSession();
  start();
  await refused;
  // Although the start succeeds after the cancellation, the connection is closed again and not
  // even "initialize" is sent.
  expect([hub.state, hub.sent]).toEqual(["Disconnected", []]);

  hub.onStart = () => Promise.reject(new Error("no route"));
  unreachable = "You seem to be offline.";
  // The known reason for being unreachable replaces the connection's own error, "no route".
  await expect(open("spoken")).rejects.toThrow("You seem to be offline.");
});
