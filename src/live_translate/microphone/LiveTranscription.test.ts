// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { ScriptedHubConnection } from "#/testing/ScriptedHubConnection";
import { LiveTranscription } from "./LiveTranscription";
import { LiveTranscriptionHubConnectionController } from "./liveTranscriptionHub";

let connections: ScriptedHubConnection[];
let prepare: (connection: ScriptedHubConnection) => void;
let texts: [string, boolean][];
let failedTries: number;
let transcription: LiveTranscription;
let write: (texts: [string, boolean][]) => LiveTranscription;

beforeEach(() => {
  vi.useFakeTimers();
  connections = [];
  prepare = () => {};
  texts = [];
  failedTries = 0;
  const hub = new LiveTranscriptionHubConnectionController(async () => {
    const connection = new ScriptedHubConnection();
    prepare(connection);
    connections.push(connection);
    return connection;
  });
  write = (heardTexts) =>
    new LiveTranscription(hub, {
      culture: "sv-SE",
      organizationId: 7,
      onText: (...text) => heardTexts.push(text),
      onFailedTry: () => (failedTries += 1),
    });
  transcription = write(texts);
});
afterEach(() => void vi.useRealTimers());

let spoken = 0;
/** Each 100 ms carry the next number, so that a test can tell what arrived. */
async function speak(milliseconds: number, isLoud = true): Promise<void> {
  for (let passed = 0; passed < milliseconds; passed += 100) {
    spoken += 1;
    transcription.push(new Uint8Array(3200).fill(spoken), isLoud);
    await vi.advanceTimersByTimeAsync(100);
  }
}
/** The numbers of the pieces that came through a stream, item by item. */
const heard = (items: unknown[] | undefined) =>
  items?.map((item) =>
    item === "end"
      ? item
      : [...atob(item as string)]
          .filter((_, at) => at % 3200 === 0)
          .map((sign) => sign.charCodeAt(0)),
  );
const say = (text: string, isFinal = false) =>
  connections.at(-1)?.say(isFinal ? "RecognizedSpeech" : "RecognizingSpeech", text);

beforeEach(() => {
  spoken = 0;
});

it("sends all that was said from the first moment, and passes the texts on", async () => {
  prepare = (connection) => {
    connection.onStart = () => new Promise((resolve) => setTimeout(resolve, 450));
  };
  transcription.start();
  await speak(700);
  expect(connections[0]?.sent).toEqual([["StreamAudioChunk", "sv-SE", 7]]);
  say("Var gör");
  say("");
  say("Var gör det ont?", true);
  expect(texts).toEqual([
    ["Var gör", false],
    ["Var gör det ont?", true],
  ]);
  await speak(100);
  const finished = transcription.finish();
  expect(heard(connections[0]?.uploads[0])).toEqual([[1, 2, 3, 4, 5], [6, 7, 8], "end"]);
  expect(await finished).toBe(false);
  say("Ja.", true);
  expect(texts.at(-1)).toEqual(["Ja.", true]);
  transcription.cancel();
  await vi.waitFor(() => expect(connections[0]?.state).toBe("Disconnected"));
});

it("sends an unfinished utterance again when the line was lost, and what was said meanwhile", async () => {
  transcription.start();
  await speak(1000);
  say("Finished.", true);
  await speak(700);
  say("And now");
  connections[0]?.lose();
  await speak(500);
  expect(connections[0]?.uploads).toHaveLength(1);
  connections[0]?.comeBack();
  await speak(300);
  // The last half second before a final text may belong to what follows it.
  expect(heard(connections[0]?.uploads[1])?.flat()).toEqual([
    6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25,
  ]);

  connections[0]?.close();
  await speak(300);
  expect(heard(connections[1]?.uploads[0])?.flat()[0]).toBe(6);
});

/** Sound and silence (below 0) in milliseconds, and what the hub says between; final texts end with a dot. */
type Course = (number | string)[];

it.each<[string, Course, Course, wait: number, hasAll: boolean]>([
  ["when all is written", [-500, 2000, -500, "One.", -200], [], 0, true],
  ["after the knock of a finger", [-500, 2000, -500, "One.", -200, 100], [], 0, true],
  ["once the sentence being spoken has its text", [-500, 2000], [300, "One."], 300, true],
  [
    "for a sentence whose text must be its own",
    [-500, 800, -500, "One.", 3200],
    [300, "Two."],
    300,
    true,
  ],
  ["not, with a partial text alone", [-500, 2000], [900, "One"], 1500, false],
  ["not, on a dead line", [-500, 1000, "One", -4000], [], 0, false],
  // The hub may be late, and the next text may tell the sentence before the pause.
  ["not, soon after a pause", [-500, 800, -800, 800, "One."], [300, "Two."], 0, false],
  ["long after a pause", [-500, 800, -800, 800, -500, "One and two.", -3000], [], 0, true],
  ["not, where it is never quiet", [2000], [300, "One."], 0, false],
  ["not, when somebody went on speaking", [-500, 1000, -500, "One.", -200, 300], [], 1500, false],
])("is sure of its texts %s", async (_case, before, after, expectedWait, expected) => {
  transcription.start();
  for (const step of before)
    if (typeof step === "string") say(step, step.endsWith("."));
    else await speak(Math.abs(step), step > 0);
  const began = Date.now();
  const finished = transcription.finish().then((hasAll) => [Date.now() - began, hasAll]);
  for (const step of after)
    if (typeof step === "string") say(step, step.endsWith("."));
    else await vi.advanceTimersByTimeAsync(step);
  await vi.advanceTimersByTimeAsync(2000);
  expect(await finished).toEqual([expectedWait, expected]);
});

it("keeps trying to reach the hub, and then sends everything", async () => {
  prepare = (connection) => {
    if (connections.length < 2) connection.onStart = () => Promise.reject(new Error("503"));
  };
  transcription.start();
  await speak(1000);
  expect(failedTries).toBe(2);
  await speak(600);
  expect(heard(connections[2]?.uploads[0])?.flat().slice(0, 12)).toEqual([
    1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12,
  ]);
  transcription.cancel();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(connections).toHaveLength(3);
});

it("gives no recording the words of the one before it", async () => {
  transcription.start();
  await speak(1000);
  const finished = transcription.finish();
  const later: [string, boolean][] = [];
  const next = write(later);
  next.start();
  connections[0]?.say("RecognizedSpeech", "From the one before");
  await vi.advanceTimersByTimeAsync(100);
  expect(connections.map(({ state }) => state)).toEqual(["Disconnected", "Connected"]);
  say("Its own", true);
  // Its words are still in the recording.
  expect([await finished, texts, later]).toEqual([false, [], [["Its own", true]]]);
  next.cancel();
});
