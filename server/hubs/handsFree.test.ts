/*
 * Tests the hands-free hub through a real SignalR client: each test opens a conversation, streams
 * sound or sends events, and compares what comes back. `conversation` collects the events in one
 * growing list, and the tests wait on it with `soon`, since the server answers in its own time.
 * Fixed waits are used where the point is that nothing more arrives. Scripts, behaviours and
 * delays are set on the shared server before the speech that they should affect.
 */
import { Subject } from "@microsoft/signalr";
import { describe, expect, it } from "vitest";
import { eventsOf, headOf, loud, silent, soon, startHubs } from "./testHubs";

const server = startHubs();

describe("hands-free", () => {
  const request = {
    languageCodes: ["en-US", "sv-SE"],
    translationLanguageCodes: ["en", "sv"],
    clientSessionId: "hf-1",
    preferredTargetVariant: "Neutral",
    autoplayEnabled: true,
    clientAudioSynthesisEnabled: true,
    languageIdMode: "continuous",
    segmentationSilenceTimeoutMs: 300,
    safeToPlayQuietWindowMs: 300,
  };
  const listening = ["HandsFreeStateChanged", { state: "listening" }];
  const names = [
    "HandsFreeStateChanged",
    "HandsFreeRecognizing",
    "HandsFreeTurnFinalized",
    "HandsFreePlaybackRequested",
  ];

  // Starts a client, a session and the first stream. `options` replace fields of the request, so a
  // test can switch autoplay off or lengthen the silence.
  async function conversation(options = {}) {
    const client = server.clientFor("hands-free");
    const events = eventsOf(client, ...names);
    await client.start();
    expect(await client.invoke("StartSession", { ...request, ...options })).toBeNull();
    const sound = new Subject<string>();
    await client.send("StreamAudioChunk", sound, 1);
    let sent = 0;
    // Type 2 is a stream item in SignalR's protocol. The count is compared with what this
    // conversation sent, so the log mustn't hold items of an earlier one.
    const heard = () => server.log.filter((entry) => headOf(entry).type === 2).length;
    // The client may send streamed items after a later call.
    const speak = async (loudFrames = 40, quietFrames = 60) => {
      for (let n = 0; n < loudFrames; n++) sound.next(loud.toString("base64"));
      for (let n = 0; n < quietFrames; n++) sound.next(silent.toString("base64"));
      sent += loudFrames + quietFrames;
      await soon(() => expect(heard()).toBe(sent));
    };
    // `send` returns without an answer from the server, so this makes sure that the stream has
    // begun before anyone speaks.
    await soon(() =>
      expect(server.log.some((entry) => headOf(entry).target === "StreamAudioChunk")).toBe(true),
    );
    // Gives the newest payload of that name. Once there has been one, a test has to wait for a
    // different `turnId` or text, since being defined no longer proves anything.
    const last = (name: string) =>
      events.findLast(([other]) => other === name)?.[1] as Record<string, unknown> | undefined;
    const states = () =>
      events
        .filter(([name]) => name === "HandsFreeStateChanged")
        .map(([, payload]) => (payload as { state: string }).state);
    return { client, events, speak, last, states };
  }

  it("reports a turn, requests its playback after a silence, and keeps listening meanwhile", async () => {
    const { client, events, speak, last, states } = await conversation();
    await speak();
    await soon(() => expect(last("HandsFreePlaybackRequested")).toBeDefined());
    const state = (name: string) => ["HandsFreeStateChanged", { state: name }];
    const recognizing = ["HandsFreeRecognizing", expect.anything()];
    // The whole list is compared, so an additional or misplaced event fails the test. State
    // changes carry no sequence number; the others count 1 to 4 for the partial texts, 5 for the
    // turn and 6 for the playback.
    expect(events).toEqual([
      listening,
      state("recognizing"),
      ...Array<unknown>(4).fill(recognizing),
      state("finalizing"),
      ["HandsFreeTurnFinalized", expect.anything()],
      state("resolving_turn"),
      state("waiting_for_playback"),
      ["HandsFreePlaybackRequested", expect.anything()],
    ]);
    // Index 3 is the second partial text, after two states and the first one. Two of the four
    // words are heard, so half of the translation's six words appear: `Where does it`.
    expect(events[3]?.[1]).toMatchObject({
      streamId: 1,
      sequence: 2,
      clientSessionId: "hf-1",
      text: "Where does",
      languageCode: "en-US",
      speakerId: "Guest-1",
      translations: { sv: "Where does it" },
    });
    expect(last("HandsFreeTurnFinalized")).toMatchObject({
      sequence: 5,
      sourceText: "Where does it hurt?",
      translatedText: "Where does it hurt? [en sv]",
      speaker: "driver",
      translationMethod: "machine",
      sourceCultureCode: "en-US",
      targetCultureCode: "sv-SE",
    });
    // The ids are random here, so they are only compared with each other.
    const { turnId, audioId, ...played } = last("HandsFreePlaybackRequested")!;
    expect(turnId).toBe(last("HandsFreeTurnFinalized")?.turnId);
    expect(played).toMatchObject({ sequence: 6, audioSource: "client_tts_required" });

    expect(await client.invoke("HandsFreePlaybackStarted", { turnId, audioId })).toBe(true);
    await speak();
    await soon(() =>
      expect(last("HandsFreeTurnFinalized")).toMatchObject({
        sourceText: "Hello [sv-SE]",
        speaker: "responder",
        speakerId: "Guest-2",
        languageCode: "sv-SE",
        targetCultureCode: "en-US",
      }),
    );
    // Longer than the quiet window of 300 ms, so a second request would have come by now if it
    // didn't have to wait for the first playback.
    await new Promise((done) => setTimeout(done, 500));
    expect(last("HandsFreePlaybackRequested")?.turnId).toBe(turnId);
    expect(await client.invoke("HandsFreePlaybackCompleted", { turnId, audioId })).toBe(true);
    // The playback is over after the first report, so repeating it is refused.
    expect(await client.invoke("HandsFreePlaybackCompleted", { turnId, audioId })).toBe(false);
    await soon(() => expect(last("HandsFreePlaybackRequested")?.turnId).not.toBe(turnId));
    const answer = last("HandsFreePlaybackRequested");
    expect(answer?.turnId).toBe(last("HandsFreeTurnFinalized")?.turnId);
    expect(await client.invoke("HandsFreePlaybackCompleted", answer)).toBe(true);
    // The first five states belong to the first turn. `recognizing` is absent afterwards because
    // it is only reported from `listening`, and the second person spoke during `playing`.
    await soon(() =>
      expect(states().slice(5)).toEqual([
        "playing",
        "finalizing",
        "resolving_turn",
        "waiting_for_playback",
        "listening",
      ]),
    );
  });

  describe("with the behaviour of other hubs", () => {
    const turnsOf = (events: [string, unknown][]) =>
      events.flatMap(([name, payload]) =>
        name === "HandsFreeTurnFinalized" ? [payload as Record<string, unknown>] : [],
      );

    it("finishes a quick answer before the question is played, and doesn't identify the speaker of one word", async () => {
      // `playsLate` adds 2,500 ms to the quiet window, which leaves time for the second turn.
      // `countsAnew` makes the first id `1`, and `identifiesSpeakersLate` needs three words, so
      // `Sí` stays `Unknown`.
      server.hubs.behave([
        "playsLate",
        "countsAnew",
        "countsGenerations",
        "identifiesSpeakersLate",
      ]);
      server.utterances.script([{ text: "Does it hurt?" }, { text: "Sí" }]);
      const { client, events, speak, last } = await conversation();
      await speak();
      await speak();
      await soon(() => expect(last("HandsFreePlaybackRequested")).toBeDefined());
      expect(turnsOf(events)).toMatchObject([
        { turnId: "1", recognitionGeneration: 1, speakerId: "Guest-1" },
        { recognitionGeneration: 2, speakerId: "Unknown" },
      ]);
      const first = last("HandsFreePlaybackRequested");
      // The request keeps its own turn's generation, although a later turn has raised the counter.
      expect(first).toMatchObject({ turnId: "1", recognitionGeneration: 1 });
      await client.invoke("HandsFreePlaybackCompleted", first);
      await soon(() =>
        expect(last("HandsFreePlaybackRequested")).toMatchObject({ recognitionGeneration: 2 }),
      );
    });

    it("finalizes in the middle of the next sentence, corrects the turn, and reports listening with the next words", async () => {
      server.hubs.behave(["finalizesLate", "correctsTurns", "listensWithNextWords"]);
      const { events, speak, states } = await conversation({ autoplayEnabled: false });
      await speak();
      // Ten loud frames begin the next sentence during the second that `finalizesLate` holds the
      // first turn back.
      await speak(10, 0);
      await soon(() => expect(turnsOf(events)).toHaveLength(2));
      expect(turnsOf(events).map(({ sourceText }) => sourceText)).toEqual([
        "where does it hurt",
        "Where does it hurt?",
      ]);
      expect(new Set(turnsOf(events).map(({ turnId }) => turnId)).size).toBe(1);
      expect(states()).toEqual(["listening", "recognizing", "finalizing", "resolving_turn"]);
      expect(
        events.findIndex(([, payload]) => (payload as { text?: string }).text === "Hello"),
      ).toBeLessThan(events.findIndex(([, payload]) => payload === turnsOf(events)[0]));
      // `listening` was held back after the turn. The next words bring it, directly followed by
      // `recognizing`.
      await speak(20, 0);
      await soon(() => expect(states().slice(4, 6)).toEqual(["listening", "recognizing"]));
    });
  });

  it("sends the sound itself if a script says so, and none without autoplay", async () => {
    const verifiedMatch = { sourceLabelId: 101, targetLabelId: 101 };
    server.utterances.script([
      { text: "One", translatedText: "Ett", playback: "url", safeToPlay: true },
      { text: "Two", languageCode: "en-US", translatedText: "Två", playback: "base64" },
      { text: "Three", playback: "none", translationMethod: "verified", verifiedMatch },
      { text: "Four" },
    ]);
    const { client, speak, last, events, states } = await conversation();
    await speak();
    await soon(() => expect(last("HandsFreePlaybackRequested")).toBeDefined());
    // `synthesizing` appears because the server makes this sound, and `listening` because the
    // script sets `safeToPlay`.
    expect(states().slice(-4)).toEqual([
      "resolving_turn",
      "synthesizing",
      "listening",
      "waiting_for_playback",
    ]);
    expect(events.at(-3)?.[1]).toEqual({ state: "listening", reason: "safe_to_play_window" });
    const first = last("HandsFreePlaybackRequested")!;
    expect(first.audioUrl).toBe(`${server.origin}/files/speech/${String(first.audioId)}.wav`);
    expect(server.speech.isSilent(server.speech.kept(String(first.audioId))!)).toBe(false);
    // A failed playback ends like a completed one and makes room for the next.
    await client.invoke("HandsFreePlaybackFailed", {
      turnId: first.turnId,
      audioId: first.audioId,
      reason: "unknown_error",
    });
    await speak();
    await soon(() => expect(last("HandsFreePlaybackRequested")?.turnId).not.toBe(first.turnId));
    const second = last("HandsFreePlaybackRequested")!;
    expect(server.speech.isSilent(Buffer.from(String(second.audioBase64), "base64"))).toBe(false);
    await client.invoke("HandsFreePlaybackCompleted", {
      turnId: second.turnId,
      audioId: second.audioId,
    });

    await speak();
    await soon(() =>
      expect(last("HandsFreeTurnFinalized")).toMatchObject({
        sourceText: "Three",
        translationMethod: "verified",
        verifiedMatch,
      }),
    );
    // Without a playback the hub goes straight back to listening. This entry has no `reason`,
    // unlike the one for `safeToPlay`.
    await soon(() => expect(events.at(-1)).toEqual(listening));

    const autoplay = {
      autoplayEnabled: false,
      clientSessionId: "hf-1",
      requestId: "r",
      clientSequence: 1,
    };
    // A change for another session is refused and doesn't use up sequence number 1, which the next
    // call sends again.
    expect(
      await client.invoke("SetAutoplayEnabled", { ...autoplay, clientSessionId: "hf-0" }),
    ).toBe(false);
    expect(await client.invoke("SetAutoplayEnabled", autoplay)).toBe(true);
    await speak();
    await soon(() => expect(last("HandsFreeTurnFinalized")?.sourceText).toBe("Four"));
    await soon(() => expect(events.at(-1)).toEqual(listening));
    // Only `One` and `Two` were played: `Three` has no playback, and autoplay was off for `Four`.
    expect(events.filter(([name]) => name === "HandsFreePlaybackRequested")).toHaveLength(2);
  });

  it.each(["autoplay is switched off", "a test refuses its start", "a new stream begins"])(
    "ends a playback at once when %s",
    async (cause) => {
      const { client, events, speak, last } = await conversation();
      await speak();
      await soon(() => expect(last("HandsFreePlaybackRequested")).toBeDefined());
      const request = last("HandsFreePlaybackRequested");
      const started = (ack: unknown) => client.invoke("HandsFreePlaybackStarted", ack);
      // A report with a foreign `turnId` is refused and leaves the playback open, so the request
      // is still the last event.
      expect(await started({ ...request, turnId: "old" })).toBe(false);
      expect(events.at(-1)?.[0]).toBe("HandsFreePlaybackRequested");
      if (cause.startsWith("a test")) {
        // The refusal comes from the test, not from the hub's own check, and still has to end the
        // playback.
        server.hubs.answerNext("hands-free", { target: "HandsFreePlaybackStarted", result: false });
        expect(await started(request)).toBe(false);
      } else if (cause.startsWith("autoplay")) {
        const change = { autoplayEnabled: false, clientSessionId: "hf-1", clientSequence: 1 };
        expect(await client.invoke("SetAutoplayEnabled", change)).toBe(true);
      }
      const sound = new Subject<string>();
      // In the first two cases the hub is already listening; in the third, this stream is what
      // ends the playback.
      await client.send("StreamAudioChunk", sound, 1);
      await soon(() => expect(events.at(-1)).toEqual(listening));
      // No quiet frames follow, and the turn is still expected. `streamId` 2 shows that it belongs
      // to the new stream.
      for (let n = 0; n < 60; n++) sound.next(loud.toString("base64"));
      await soon(() =>
        expect(last("HandsFreeTurnFinalized")).toMatchObject({ streamId: 2, speaker: "responder" }),
      );
    },
  );

  it("drops a turn that is being translated when a new stream begins", async () => {
    server.slow.set("Where does it hurt?", 300);
    const { client, events, speak, last } = await conversation();
    await speak();
    await soon(() => expect(events.at(-1)?.[1]).toEqual({ state: "finalizing" }));
    await client.send("StreamAudioChunk", new Subject<string>(), 1);
    await soon(() => expect(events.at(-1)).toEqual(listening));
    // Outlasts the 300 ms of the translation, after which the dropped turn would have been sent.
    await new Promise((done) => setTimeout(done, 400));
    expect(last("HandsFreeTurnFinalized")).toBeUndefined();
  });

  it("requests no playback if a new stream begins in the silence before it", async () => {
    const { client, events, speak } = await conversation({ safeToPlayQuietWindowMs: 650 });
    await speak();
    await soon(() => expect(events.at(-1)?.[1]).toEqual({ state: "resolving_turn" }));
    await client.send("StreamAudioChunk", new Subject<string>(), 1);
    await soon(() => expect(events.at(-1)).toEqual(listening));
    // Outlasts the quiet window of 650 ms, at the end of which the playback would have been
    // requested.
    await new Promise((done) => setTimeout(done, 800));
    expect(events.at(-1)).toEqual(listening);
  });

  it("lets tests send events, script answers and drop connections, after which the client reconnects", async () => {
    const { client, events, last } = await conversation();
    // `streamId: null` leaves the field out, where an absent one is filled in from the
    // conversation.
    server.hubs.send("hands-free", "HandsFreeTurnFinalized", [
      { turnId: "t", sourceText: "A", translatedText: "B", streamId: null },
    ]);
    // This is the second numbered message, hence sequence 2. The hub treats it as a running
    // playback, so the report below is accepted.
    server.hubs.send("hands-free", "HandsFreePlaybackRequested", [{ turnId: "t", audioId: "a" }]);
    await soon(() =>
      expect(last("HandsFreePlaybackRequested")).toMatchObject({
        streamId: 1,
        sequence: 2,
        clientSessionId: "hf-1",
      }),
    );
    expect(last("HandsFreeTurnFinalized")).not.toHaveProperty("streamId");
    expect(await client.invoke("HandsFreePlaybackStarted", { turnId: "t", audioId: "a" })).toBe(
      true,
    );

    server.hubs.answerNext("hands-free", { target: "StopSession", error: "Not now", delayMs: 30 });
    await expect(client.invoke("StopSession")).rejects.toThrow("Not now");

    const returned = new Promise((done) => client.onreconnected(done));
    server.hubs.drop("hands-free");
    await returned;
    // The session ended with the connection, so the client has to start another.
    await client.invoke("StartSession", request);
    await soon(() =>
      expect(events.at(-1)).toEqual(["HandsFreeStateChanged", { state: "listening" }]),
    );
  });
});
