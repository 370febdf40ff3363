/*
 * Runs the live transcription hub over a real connection, with the SignalR client sending Base64
 * sound. The tests wait for events, since sound and texts travel asynchronously, and compare them
 * in the order of arrival.
 */
import { Subject } from "@microsoft/signalr";
import { describe, expect, it } from "vitest";
import { eventsOf, frames, loud, silent, soon, startHubs } from "./testHubs";

const server = startHubs();

describe("live transcription", () => {
  it("recognizes one utterance for each burst of sound, word by word", async () => {
    const client = server.clientFor("live-transcription");
    const events = eventsOf(client, "RecognizingSpeech", "RecognizedSpeech");
    await client.start();
    const sound = new Subject<string>();
    await client.send("StreamAudioChunk", sound, "en-US", 1);
    const say = (pcm: Buffer) => sound.next(pcm.toString("base64"));

    say(frames(silent, 100));
    // Odd lengths: a sample and a frame may be cut anywhere.
    const first = Buffer.concat([frames(loud, 1), frames(silent, 54)]);
    // The 55 frames are 35,200 bytes, and the cut lies inside frame 20 and inside a sample. The
    // listener has to keep the remainder for the next chunk. Four words and 300 ms make 1100 ms,
    // so the very last frame ends the utterance.
    say(first.subarray(0, 12345));
    say(first.subarray(12345));
    await soon(() =>
      expect(events).toEqual([
        ["RecognizingSpeech", "Where"],
        ["RecognizingSpeech", "Where does"],
        ["RecognizingSpeech", "Where does it"],
        ["RecognizingSpeech", "Where does it hurt?"],
        ["RecognizedSpeech", "Where does it hurt?"],
      ]),
    );

    // The sound stops altogether in the middle of the second one.
    events.length = 0;
    const before = Date.now();
    // These 240 ms are enough for the first word only. The final text then comes from the timer,
    // 700 ms after the last chunk, and not from counted frames.
    say(frames(loud, 12));
    await soon(() => expect(events.at(-1)).toEqual(["RecognizedSpeech", "Are you tired?"]));
    expect(Date.now() - before).toBeGreaterThan(650);
    expect(events).toHaveLength(2);
  });

  it("recognizes nothing once a test's script is used up", async () => {
    const client = server.clientFor("live-transcription");
    const events = eventsOf(client, "RecognizedSpeech");
    server.utterances.script([{ text: "Only this" }]);
    await client.start();
    const sound = new Subject<string>();
    await client.send("StreamAudioChunk", sound, "so-SO", null);
    sound.next(frames(loud, 500).toString("base64"));
    // The script may be reset only after the server has heard the first sound, or its text could
    // come from the wrong source.
    await soon(() => expect(events).toHaveLength(1));
    server.utterances.script(null);
    sound.next(frames(loud, 50).toString("base64"));
    await soon(() =>
      expect(events.map(([, text]) => text)).toEqual(["Only this", "Hello [so-SO]"]),
    );
  });
});
