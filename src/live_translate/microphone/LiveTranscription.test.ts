// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { ScriptedHubConnection } from "#/testing/ScriptedHubConnection";
import { LiveTranscription } from "./LiveTranscription";
import { LiveTranscriptionHubConnectionController } from "./liveTranscriptionHub";

let connections: ScriptedHubConnection[];
/**
 * Runs on each connection before the hub gets it, so a test can script how it starts.
 */
let prepare: (connection: ScriptedHubConnection) => void;
let texts: string[];
let failedTries: number;
let transcription: LiveTranscription;
let write: (texts: string[]) => LiveTranscription;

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
  // Each transcription made here uses the same hub, so starting a second one takes the hub from
  // the first.
  write = (heardTexts) =>
    new LiveTranscription(hub, {
      culture: "sv-SE",
      organizationId: 7,
      onText: (text) => heardTexts.push(text),
      onFailedTry: () => (failedTries += 1),
      transcribeRecording: async () => ({ ok: false, why: "unreachable" }),
    });
  transcription = write(texts);
});
afterEach(() => void vi.useRealTimers());

let spoken = 0;
/** Each 50 ms begin with the next number, so that a test can tell what arrived. */
async function speak(milliseconds: number, isLoud = true): Promise<void> {
  for (let passed = 0; passed < milliseconds; passed += 50) {
    // The number has to fit into one byte, so the pieces of a test are distinct only up to 255, or
    // 12.75 seconds of speech.
    spoken += 1;
    // 50 ms at 32 bytes per millisecond.
    const pcm = new Uint8Array(1600).fill(isLoud ? 10 : 0);
    pcm[0] = spoken;
    transcription.push(pcm);
    await vi.advanceTimersByTimeAsync(50);
  }
}
/** The numbers of the pieces that came through a stream, item by item. */
const heard = (items: unknown[] | undefined) =>
  items?.map((item) =>
    item === "end"
      ? item
      : [...atob(item as string)]
          .filter((_, at) => at % 1600 === 0)
          .map((sign) => sign.charCodeAt(0)),
  );
const from = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, at) => first + at);
const say = (text: string, isFinal = false) =>
  connections.at(-1)?.say(isFinal ? "RecognizedSpeech" : "RecognizingSpeech", text);

beforeEach(() => {
  spoken = 0;
});

it("sends all that was said from the first moment, in pieces that any hub takes", async () => {
  prepare = (connection) => {
    // The line opens at 575 ms, after two flushes at 250 and 500 ms have found none.
    connection.onStart = () => new Promise((resolve) => setTimeout(resolve, 575));
  };
  transcription.start();
  await speak(700);
  expect(connections[0]?.sent[0]).toEqual(["StreamAudioChunk", "sv-SE", 7]);
  say("Var gör");
  // Empty texts, final or not, must neither reach `onText` nor wipe out what was heard.
  say("");
  say("", true);
  say("Var gör det ont?", true);
  expect(texts).toEqual(["Var gör", "Var gör det ont?"]);
  await speak(100);
  void transcription.finish();
  // Pieces 1 to 12 wait for the line and go out together once it opens, split into items of at
  // most 250 ms, or five pieces. The flush at 750 ms sends 13 to 15, and `finish` sends 16 before
  // it ends the stream.
  expect(heard(connections[0]?.uploads[0])).toEqual([
    from(1, 5),
    from(6, 10),
    from(11, 12),
    from(13, 15),
    [16],
    "end",
  ]);
  // The stream has ended, but a late text is still added.
  say("Ja.", true);
  expect(texts.at(-1)).toEqual("Var gör det ont? Ja.");
  await vi.advanceTimersByTimeAsync(5000);
  // A hub may take any other command for a new recording.
  expect(connections[0]?.sent).toHaveLength(1);
  transcription.cancel();
  await vi.waitFor(() => expect(connections[0]?.state).toBe("Disconnected"));
});

it("has written anew what was unsure when the line was lost, and what was said meanwhile", async () => {
  transcription.start();
  await speak(1000);
  say("Settled");
  await speak(250, false);
  say("Settled.", true);
  await speak(1500, false);
  await speak(1000);
  say("Finished", false);
  say("Finished.", true);
  await speak(500);
  say("And now");
  connections[0]?.lose();
  await speak(500);
  expect(connections[0]?.uploads).toHaveLength(1);
  connections[0]?.comeBack();
  await speak(300);
  // Piece 25 is the last one spoken before the final "Settled." came. Everything from there is
  // sent again, even the speech behind "Finished.", which had its final text. Piece 101 is pushed
  // just after the last flush, so it is still missing.
  expect(heard(connections[0]?.uploads[1])?.flat()).toEqual(from(25, 100));
  // What stood there stays until the new line has told as much.
  for (const text of ["Finished", "Finished and", "Finished and now I"]) say(text);
  // The first of the three equal texts dates from before the loss. "Finished" and "Finished and"
  // tell less than what stood there, so they change nothing; the third text is long enough to
  // replace it.
  expect(texts.slice(-4)).toEqual([
    ...Array.from({ length: 3 }, () => "Settled. Finished. And now"),
    "Settled. Finished and now I",
  ]);

  // A closed line needs a new connection, opened after a pause of 500 ms. Nothing was settled
  // meanwhile, so it starts at piece 25 as well.
  connections[0]?.close();
  await speak(600);
  expect(heard(connections[1]?.uploads[0])?.flat()[0]).toBe(25);
});

it("keeps trying to reach the hub, but not without a pause where it closes the line at once", async () => {
  // The first two connections refuse to start. Tries come at 0, 500 and 1000 ms, so the third one
  // gets the audio kept since piece 1.
  prepare = (connection) => {
    if (connections.length < 2) connection.onStart = () => Promise.reject(new Error("503"));
  };
  transcription.start();
  await speak(1100);
  expect(failedTries).toBe(2);
  expect(heard(connections[2]?.uploads[0])?.flat().slice(0, 12)).toEqual(from(1, 12));
  connections[2]?.close();
  // 450 ms is still within the pause of 500 ms; the next 100 ms go past it.
  await speak(450);
  expect(connections).toHaveLength(3);
  await speak(100);
  expect(connections).toHaveLength(4);
  transcription.cancel();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(connections).toHaveLength(4);
});

it("takes no text for whole while the next one may follow it", async () => {
  transcription.start();
  await speak(1000);
  say("One");
  const finished = transcription.finish();
  say("One.", true);
  // A final text counts as the last one only after 300 ms without another. "Two" comes after 250
  // ms and stays unfinished, so `finish` gives up at its limit of 1500 ms.
  await vi.advanceTimersByTimeAsync(250);
  say("Two");
  await vi.advanceTimersByTimeAsync(2000);
  expect(await finished).toBe(false);
});

it("gives no recording the words of the one before it", async () => {
  transcription.start();
  await speak(1000);
  const finished = transcription.finish();
  const later: string[] = [];
  const next = write(later);
  next.start();
  // The next transcription has no line yet, so it must ignore this text, and the earlier one no
  // longer listens since it was cancelled by the takeover.
  connections[0]?.say("RecognizedSpeech", "From the one before");
  await vi.advanceTimersByTimeAsync(100);
  expect(connections.map(({ state }) => state)).toEqual(["Disconnected", "Connected"]);
  say("Its own", true);
  // Its words are still in the recording.
  expect([await finished, texts, later]).toEqual([false, [], ["Its own"]]);
  next.cancel();
});
