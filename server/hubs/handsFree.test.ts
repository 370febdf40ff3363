import { Subject } from "@microsoft/signalr";
import { describe, expect, it, vi } from "vitest";
import { eventsOf, headOf, loud, startHubs } from "./testHubs";

const world = startHubs();

describe("hands-free", () => {
  const request = {
    languageCodes: ["en-US", "sv-SE"],
    translationLanguageCodes: ["en", "sv"],
    clientSessionId: "hf-1",
    preferredTargetVariant: "Neutral",
    autoplayEnabled: true,
    clientAudioSynthesisEnabled: true,
    languageIdMode: "continuous",
  };
  const names = [
    "HandsFreeStateChanged",
    "HandsFreeRecognizing",
    "HandsFreeTurnFinalized",
    "HandsFreePlaybackRequested",
  ];

  async function conversation(options = {}) {
    const client = world.clientFor("hands-free");
    const events = eventsOf(client, ...names);
    await client.start();
    expect(await client.invoke("StartSession", { ...request, ...options })).toBeNull();
    const sound = new Subject<string>();
    await client.send("StreamAudioChunk", sound, 1);
    let sent = 0;
    const heard = () => world.log.filter((entry) => headOf(entry).type === 2).length;
    // The client may send what is streamed after a call that was made later.
    const speak = async (count = 60) => {
      for (let n = 0; n < count; n++) sound.next(loud.toString("base64"));
      sent += count;
      await vi.waitFor(() => expect(heard()).toBe(sent));
    };
    await vi.waitFor(() =>
      expect(world.log.some((entry) => headOf(entry).target === "StreamAudioChunk")).toBe(true),
    );
    const last = (name: string) =>
      events.findLast(([other]) => other === name)?.[1] as Record<string, unknown> | undefined;
    return { client, events, speak, last };
  }

  it("tells a turn, has it played, and only then listens to the other side", async () => {
    const { client, events, speak, last } = await conversation();
    await speak(200);
    await vi.waitFor(() => expect(last("HandsFreePlaybackRequested")).toBeDefined());
    expect(events.map(([name]) => name)).toEqual([
      "HandsFreeStateChanged",
      ...Array<string>(4).fill("HandsFreeRecognizing"),
      "HandsFreeStateChanged",
      "HandsFreeTurnFinalized",
      "HandsFreePlaybackRequested",
    ]);
    expect(events[2]?.[1]).toMatchObject({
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
      sourceCultureCode: "en-US",
      targetCultureCode: "sv-SE",
    });
    const { turnId, audioId, ...played } = last("HandsFreePlaybackRequested")!;
    expect(turnId).toBe(last("HandsFreeTurnFinalized")?.turnId);
    expect(played).toMatchObject({ sequence: 6, audioSource: "client_tts_required" });

    expect(await client.invoke("HandsFreePlaybackStarted", { turnId, audioId })).toBe(true);
    // What a test tells the app about its state doesn't open the server's ears.
    world.hubs.send("hands-free", "HandsFreeStateChanged", [{ state: "listening" }]);
    await speak();
    expect(await client.invoke("HandsFreePlaybackCompleted", { turnId, audioId })).toBe(true);
    expect(await client.invoke("HandsFreePlaybackCompleted", { turnId, audioId })).toBe(false);
    expect(events.slice(8)).toEqual(
      Array(2).fill(["HandsFreeStateChanged", { state: "listening" }]),
    );

    await speak();
    await vi.waitFor(() =>
      expect(last("HandsFreeTurnFinalized")).toMatchObject({
        sourceText: "Hello [sv-SE]",
        speaker: "responder",
        speakerId: "Guest-2",
        languageCode: "sv-SE",
        targetCultureCode: "en-US",
      }),
    );
  });

  it("sends the sound itself where a script says so, and none without autoplay", async () => {
    world.utterances.script([
      { text: "One", translatedText: "Ett", playback: "url" },
      { text: "Two", languageCode: "en-US", translatedText: "Två", playback: "base64" },
      { text: "Three" },
    ]);
    const { client, speak, last, events } = await conversation();
    await speak();
    await vi.waitFor(() => expect(last("HandsFreePlaybackRequested")).toBeDefined());
    const first = last("HandsFreePlaybackRequested")!;
    expect(first.audioUrl).toBe(`${world.origin}/files/speech/${String(first.audioId)}.wav`);
    expect(world.speech.isSilent(world.speech.kept(String(first.audioId))!)).toBe(false);
    await client.invoke("HandsFreePlaybackFailed", {
      turnId: first.turnId,
      audioId: first.audioId,
      reason: "unknown_error",
    });
    await speak();
    await vi.waitFor(() =>
      expect(last("HandsFreePlaybackRequested")?.turnId).not.toBe(first.turnId),
    );
    const second = last("HandsFreePlaybackRequested")!;
    expect(world.speech.isSilent(Buffer.from(String(second.audioBase64), "base64"))).toBe(false);
    await client.invoke("HandsFreePlaybackCompleted", {
      turnId: second.turnId,
      audioId: second.audioId,
    });

    const autoplay = {
      autoplayEnabled: false,
      clientSessionId: "hf-1",
      requestId: "r",
      clientSequence: 1,
    };
    expect(
      await client.invoke("SetAutoplayEnabled", { ...autoplay, clientSessionId: "hf-0" }),
    ).toBe(false);
    expect(await client.invoke("SetAutoplayEnabled", autoplay)).toBe(true);
    await speak();
    await vi.waitFor(() => expect(last("HandsFreeTurnFinalized")?.sourceText).toBe("Three"));
    await vi.waitFor(() =>
      expect(events.at(-1)).toEqual(["HandsFreeStateChanged", { state: "listening" }]),
    );
    expect(events.filter(([name]) => name === "HandsFreePlaybackRequested")).toHaveLength(2);
  });

  it.each([
    ["autoplay is switched off", "SetAutoplayEnabled", { autoplayEnabled: false }, true],
    ["the start of a playback is refused", "HandsFreePlaybackStarted", { turnId: "old" }, false],
    ["a test refuses it", "HandsFreePlaybackStarted", undefined, false],
  ])("listens on at once when %s", async (_, target, ack, answer) => {
    const { client, events, speak, last } = await conversation();
    await speak();
    await vi.waitFor(() => expect(last("HandsFreePlaybackRequested")).toBeDefined());
    if (!ack) world.hubs.answerNext("hands-free", { target, result: answer });
    const asked = ack ?? last("HandsFreePlaybackRequested");
    expect(
      await client.invoke(target, { clientSessionId: "hf-1", clientSequence: 1, ...asked }),
    ).toBe(answer);
    await vi.waitFor(() =>
      expect(events.at(-1)).toEqual(["HandsFreeStateChanged", { state: "listening" }]),
    );
    // A new stream is heard as the old one was.
    const sound = new Subject<string>();
    await client.send("StreamAudioChunk", sound, 1);
    for (let n = 0; n < 60; n++) sound.next(loud.toString("base64"));
    await vi.waitFor(() =>
      expect(last("HandsFreeTurnFinalized")).toMatchObject({ streamId: 2, speaker: "responder" }),
    );
  });

  it("is steered by tests: events, answers and cut lines, after which the client comes back", async () => {
    const { client, events, last } = await conversation();
    world.hubs.send("hands-free", "HandsFreeTurnFinalized", [
      { turnId: "t", sourceText: "A", translatedText: "B", streamId: null },
    ]);
    world.hubs.send("hands-free", "HandsFreePlaybackRequested", [{ turnId: "t", audioId: "a" }]);
    await vi.waitFor(() =>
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

    world.hubs.answerNext("hands-free", { target: "StopSession", error: "Not now", delayMs: 30 });
    await expect(client.invoke("StopSession")).rejects.toThrow("Not now");

    const returned = new Promise((done) => client.onreconnected(done));
    world.hubs.drop("hands-free");
    await returned;
    await client.invoke("StartSession", request);
    await vi.waitFor(() =>
      expect(events.at(-1)).toEqual(["HandsFreeStateChanged", { state: "listening" }]),
    );
  });
});
