/*
 * Runs the hubs on a real HTTP server, with simple functions for access and translation, and
 * checks what a SignalR client or a bare WebSocket receives. Before each test the server, hubs,
 * speech and log are built anew and put in the variables below; afterwards the clients are stopped
 * before the server closes. The tests stream loud and silent frames as speech and compare the
 * events that come back. `log` collects the hubs' messages, which also lets a test wait until the
 * server has heard what was sent.
 */
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { HubConnectionBuilder, LogLevel, Subject, type HubConnection } from "@microsoft/signalr";
import express from "express";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import WebSocket from "ws";
import type { Hubs, LogEntry, Speech, Utterances } from "../contracts";
import { createSpeech } from "../speech/speech";
import { createUtterances } from "../speech/utterances";
import { createHubs } from "./hubs";

/**
 * 640 bytes are 320 samples of 16 bits, each 1024 when read as little-endian. One frame counts as
 * 20 ms: ten of them are reported as 200 ms in the linguistics tests.
 */
const loud = Buffer.alloc(640, Buffer.from([0, 4]));
const silent = Buffer.alloc(640);
/**
 * The array holds the same buffer `count` times, and `concat` copies it into one. `frames(loud,
 * 10)` has 6,400 bytes.
 */
const frames = (frame: Buffer, count: number) => Buffer.concat(Array<Buffer>(count).fill(frame));

let server: Server;
let hubs: Hubs;
let utterances: Utterances;
let speech: Speech;
let origin: string;
let log: Omit<LogEntry, "n" | "at">[];
/**
 * Filled by `clientFor`, so that `afterEach` can stop them even when a test fails halfway.
 */
let clients: HubConnection[];

beforeEach(async () => {
  log = [];
  clients = [];
  utterances = createUtterances();
  speech = createSpeech({ tonesOnly: true });
  hubs = createHubs({
    access: {
      // The token doubles as the user's id. Any other token has no user, which leads to 401.
      userIdOf: (token) => (token === "anna" || token === "tom" ? token : undefined),
      // tom is a known user without this right, which leads to 403.
      mayTranslate: (userId, organizationId) => userId === "anna" && organizationId === "1",
    },
    translations: {
      // The result names the language codes that were asked for, so "Hej" from sv to en becomes
      // "Hej [sv en]" and a wrong direction shows in the text.
      translate: (text, source, target) => ({
        translatedText: `${text} [${source} ${target}]`,
        accuracyScore: 0.95,
      }),
      detectTextLanguage: (text) =>
        text === "Hej" ? { language: "sv-SE", score: 0.9 } : undefined,
      // "sv-SE" becomes "sv".
      translationCodeOf: (culture) => culture.slice(0, 2),
      exactMatch: () => undefined,
    },
    utterances,
    speech,
    log: { add: (entry) => void log.push(entry) },
    // A function, because the port isn't known until the server listens, and the hubs are made
    // before that.
    origin: () => origin,
  });
  const app = express();
  server = createServer(app);
  hubs.attach(app, server);
  // Port 0 lets the system choose a free one, so test runs don't collide.
  await new Promise<void>((done) => server.listen(0, "127.0.0.1", done));
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});

afterEach(async () => {
  // The clients go first. They reconnect by themselves, and would try to do so if the server broke
  // their lines.
  await Promise.all(clients.map((client) => client.stop()));
  hubs.reset();
  // `server.close` calls back when its connections have ended, so those that are kept alive after
  // a request are closed before it.
  server.closeAllConnections();
  await new Promise((done) => server.close(done));
});

/**
 * The defaults are the one user and organization that are let in. The short reconnect delays, 0,
 * 50 and 50 ms, keep a test with a broken line from waiting for seconds.
 */
function clientFor(hub: string, { token = "anna", organization = "1" } = {}): HubConnection {
  const client = new HubConnectionBuilder()
    .withUrl(`${origin}/hubs/${hub}`, {
      accessTokenFactory: () => token,
      headers: { "Organization-Id": organization },
    })
    .withAutomaticReconnect([0, 50, 50])
    .configureLogging(LogLevel.None)
    .build();
  clients.push(client);
  return client;
}

/** Everything that the hub sends, as [name, payload]. */
function eventsOf(client: HubConnection, ...names: string[]) {
  // The listeners push to this very array. To forget earlier events a test sets its length to 0,
  // since a new array would stay empty. Call this before `start`, so that no early event is
  // missed.
  const events: [string, unknown][] = [];
  for (const name of names) client.on(name, (payload) => events.push([name, payload]));
  return events;
}

describe("live transcription", () => {
  it("hears one utterance a burst of sound, word by word, and then the next", async () => {
    const client = clientFor("live-transcription");
    const events = eventsOf(client, "RecognizingSpeech", "RecognizedSpeech");
    await client.start();
    const sound = new Subject<string>();
    // The client recognizes the Subject among the arguments and streams its items after the call.
    // `send` waits for no result, which suits a call whose sound is still to come.
    await client.send("StreamAudioChunk", sound, "en-US", 1);
    const say = (pcm: Buffer) => sound.next(pcm.toString("base64"));

    // Two seconds of silence first. The list below begins with "Where", so they must have caused
    // no event.
    say(frames(silent, 100));
    // Odd lengths: a sample and a frame may be cut anywhere.
    const first = Buffer.concat([frames(loud, 1), frames(silent, 54)]);
    // 12,345 bytes are 19 whole frames and 185 bytes, so this cut splits both a frame and a
    // sample. The whole piece is one loud frame and 54 silent ones, 1,080 ms, in which the
    // utterance runs to its end.
    say(first.subarray(0, 12345));
    say(first.subarray(12345));
    await vi.waitFor(() =>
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
    // 240 ms of sound and then nothing, not even silence. The end of the utterance can't come from
    // the sound now, but has to come from the clock.
    say(frames(loud, 12));
    // `waitFor` gives up after 1,000 ms by default, which leaves little room above the 650 ms
    // expected below.
    await vi.waitFor(
      () => expect(events.at(-1)).toEqual(["RecognizedSpeech", "Are you tired?"]),
      2000,
    );
    expect(Date.now() - before).toBeGreaterThan(650);
    // One wording on the way and the final text: the sound stopped before more words were heard.
    expect(events).toHaveLength(2);
  });

  it("understands nothing once a test's script is used up", async () => {
    const client = clientFor("live-transcription");
    const events = eventsOf(client, "RecognizedSpeech");
    // The script holds a single utterance, so the sound after it has nothing left to match.
    utterances.script([{ text: "Only this" }]);
    await client.start();
    const sound = new Subject<string>();
    await client.send("StreamAudioChunk", sound, "so-SO", null);
    // Ten seconds of sound, enough for several utterances, give just one result.
    sound.next(frames(loud, 500).toString("base64"));
    await vi.waitFor(() => expect(events).toHaveLength(1));
    // Without a script the hub makes up its own texts again. For so-SO that is "Hello [so-SO]",
    // and nothing from the time in between turns up before it.
    utterances.script(null);
    sound.next(frames(loud, 50).toString("base64"));
    await vi.waitFor(() =>
      expect(events.map(([, text]) => text)).toEqual(["Only this", "Hello [so-SO]"]),
    );
  });
});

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

  // Opens a session and its sound stream, and returns once the server has seen both. `options`
  // overrides fields of `request`.
  async function conversation(options = {}) {
    const client = clientFor("hands-free");
    const events = eventsOf(client, ...names);
    await client.start();
    expect(await client.invoke("StartSession", { ...request, ...options })).toBeNull();
    const sound = new Subject<string>();
    await client.send("StreamAudioChunk", sound, 1);
    let sent = 0;
    // Stream items have type 2. This counts those in the whole log, so `speak` works only while no
    // other stream is sending.
    const heard = () =>
      log.filter(({ hub }) => (hub?.message as { type?: number }).type === 2).length;
    // The client may send what is streamed after a call that was made later.
    const speak = async (count = 60) => {
      // The default of 60 frames is 1.2 s of sound, enough for one turn in these tests.
      for (let n = 0; n < count; n++) sound.next(loud.toString("base64"));
      sent += count;
      // Waits until the server has logged each item, so that a call made after `speak` really
      // comes after the sound.
      await vi.waitFor(() => expect(heard()).toBe(sent));
    };
    // `send` resolves when the call has left, not when it has arrived. The server must know the
    // stream before a test speaks.
    await vi.waitFor(() =>
      expect(
        log.some(({ hub }) => (hub?.message as { target?: string }).target === "StreamAudioChunk"),
      ).toBe(true),
    );
    // Gives the payload of the latest event with that name, or undefined if there was none.
    const last = (name: string) =>
      events.findLast(([other]) => other === name)?.[1] as Record<string, unknown> | undefined;
    return { client, events, speak, last };
  }

  it("tells a turn, has it played, and only then listens to the other side", async () => {
    const { client, events, speak, last } = await conversation();
    // Four seconds of sound, far more than one turn needs. The list below still holds a single
    // turn, because the hub doesn't listen while the playback is pending.
    await speak(200);
    await vi.waitFor(() => expect(last("HandsFreePlaybackRequested")).toBeDefined());
    expect(events.map(([name]) => name)).toEqual([
      "HandsFreeStateChanged",
      ...Array<string>(4).fill("HandsFreeRecognizing"),
      "HandsFreeStateChanged",
      "HandsFreeTurnFinalized",
      "HandsFreePlaybackRequested",
    ]);
    // The second of the four wordings. It has two of the four words, and its translation has three
    // of the six in "Where does it hurt? [en sv]".
    expect(events[2]?.[1]).toMatchObject({
      streamId: 1,
      sequence: 2,
      clientSessionId: "hf-1",
      text: "Where does",
      languageCode: "en-US",
      speakerId: "Guest-1",
      translations: { sv: "Where does it" },
    });
    // The changes of state take no number: the wordings have 1 to 4, the turn 5 and the playback
    // request 6.
    expect(last("HandsFreeTurnFinalized")).toMatchObject({
      sequence: 5,
      sourceText: "Where does it hurt?",
      translatedText: "Where does it hurt? [en sv]",
      speaker: "driver",
      sourceCultureCode: "en-US",
      targetCultureCode: "sv-SE",
    });
    // Both ids are needed to report on the playback, and `turnId` ties it to the turn that was
    // finalized.
    const { turnId, audioId, ...played } = last("HandsFreePlaybackRequested")!;
    expect(turnId).toBe(last("HandsFreeTurnFinalized")?.turnId);
    expect(played).toMatchObject({ sequence: 6, audioSource: "client_tts_required" });

    // The right turn with the wrong sound is turned down with false, not with an error.
    expect(await client.invoke("HandsFreePlaybackStarted", { turnId, audioId: "other" })).toBe(
      false,
    );
    expect(await client.invoke("HandsFreePlaybackStarted", { turnId, audioId })).toBe(true);
    // This sound comes during the playback. The hub receives it but must make no turn of it, as
    // the check of the later events shows.
    await speak();
    expect(await client.invoke("HandsFreePlaybackCompleted", { turnId, audioId })).toBe(true);
    // The playback is over by now, so reporting its end again changes nothing and gives false.
    expect(await client.invoke("HandsFreePlaybackCompleted", { turnId, audioId })).toBe(false);
    // Skips the eight events listed above. What is left is a single change back to listening.
    expect(events.slice(8)).toEqual([["HandsFreeStateChanged", { state: "listening" }]]);

    // It is the other side's turn now, so the same sound is heard as Swedish and the target
    // becomes English.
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
    // One entry a turn: the first has its sound fetched from an address, the second gets it within
    // the event, and the third is spoken after autoplay is turned off.
    utterances.script([
      { text: "One", translatedText: "Ett", playback: "url" },
      { text: "Two", languageCode: "en-US", translatedText: "Två", playback: "base64" },
      { text: "Three" },
    ]);
    const { client, speak, last, events } = await conversation();
    await speak();
    await vi.waitFor(() => expect(last("HandsFreePlaybackRequested")).toBeDefined());
    const first = last("HandsFreePlaybackRequested")!;
    expect(first.audioUrl).toBe(`${origin}/files/speech/${String(first.audioId)}.wav`);
    // The sound behind the address is kept under its `audioId`. It has to be audible, not just
    // present.
    expect(speech.isSilent(speech.kept(String(first.audioId))!)).toBe(false);
    // A failed playback ends the wait as well: the next `speak` leads to a new turn.
    await client.invoke("HandsFreePlaybackFailed", {
      turnId: first.turnId,
      audioId: first.audioId,
      reason: "unknown_error",
    });
    await speak();
    // `last` keeps returning the first request until the second arrives, so the test waits for
    // another `turnId`.
    await vi.waitFor(() =>
      expect(last("HandsFreePlaybackRequested")?.turnId).not.toBe(first.turnId),
    );
    const second = last("HandsFreePlaybackRequested")!;
    expect(speech.isSilent(Buffer.from(String(second.audioBase64), "base64"))).toBe(false);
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
    // A change for another session is refused with false and leaves autoplay on.
    expect(
      await client.invoke("SetAutoplayEnabled", { ...autoplay, clientSessionId: "hf-0" }),
    ).toBe(false);
    expect(await client.invoke("SetAutoplayEnabled", autoplay)).toBe(true);
    await speak();
    // Without autoplay no playback has to be reported, so the hub goes from the finished turn back
    // to listening by itself.
    await vi.waitFor(() => expect(last("HandsFreeTurnFinalized")?.sourceText).toBe("Three"));
    await vi.waitFor(() =>
      expect(events.at(-1)).toEqual(["HandsFreeStateChanged", { state: "listening" }]),
    );
    // The two requests of the first turns; the third turn added none.
    expect(events.filter(([name]) => name === "HandsFreePlaybackRequested")).toHaveLength(2);
  });

  it("listens again on a new stream when a request was never taken up", async () => {
    const { client, speak, last } = await conversation();
    // Leads to a playback request that the test deliberately leaves unanswered. Within the same
    // stream the hub would go on waiting.
    await speak();
    await vi.waitFor(() => expect(last("HandsFreePlaybackRequested")).toBeDefined());
    const sound = new Subject<string>();
    await client.send("StreamAudioChunk", sound, 1);
    // `speak` is bound to the first stream, so the second is fed directly.
    for (let n = 0; n < 60; n++) sound.next(loud.toString("base64"));
    // The new stream gets the next number. The turn still passes to the other side, though the
    // playback was never reported.
    await vi.waitFor(() =>
      expect(last("HandsFreeTurnFinalized")).toMatchObject({ streamId: 2, speaker: "responder" }),
    );
  });

  it("is steered by tests: events, answers and cut lines, after which the client comes back", async () => {
    const { client, events, last } = await conversation();
    // This event has a `streamId` of null and no `sequence`, to show how the hub treats a field
    // that is given as null and one that is left out.
    hubs.send("hands-free", "HandsFreeTurnFinalized", [
      { turnId: "t", sourceText: "A", translatedText: "B", streamId: null },
    ]);
    hubs.send("hands-free", "HandsFreePlaybackRequested", [{ turnId: "t", audioId: "a" }]);
    // The fields that were left out have been filled in. The sequence is 2, because the event
    // before it took 1.
    await vi.waitFor(() =>
      expect(last("HandsFreePlaybackRequested")).toMatchObject({
        streamId: 1,
        sequence: 2,
        clientSessionId: "hf-1",
      }),
    );
    // Null takes the field out of the event instead of having it filled in.
    expect(last("HandsFreeTurnFinalized")).not.toHaveProperty("streamId");
    // The hub remembers the ids of a request sent by a test, so the client can report on it like
    // on any other.
    expect(await client.invoke("HandsFreePlaybackStarted", { turnId: "t", audioId: "a" })).toBe(
      true,
    );

    // Meant for the next call of `StopSession`, which fails after 30 ms without the method having
    // run.
    hubs.answerNext("hands-free", { target: "StopSession", error: "Not now", delayMs: 30 });
    await expect(client.invoke("StopSession")).rejects.toThrow("Not now");

    // Listened for before the line is cut, as the first attempt to reconnect comes without delay.
    const returned = new Promise((done) => client.onreconnected(done));
    hubs.drop("hands-free");
    await returned;
    // The new connection knows nothing of the old session, so the client has to start it again
    // before the hub listens.
    await client.invoke("StartSession", request);
    await vi.waitFor(() =>
      expect(events.at(-1)).toEqual(["HandsFreeStateChanged", { state: "listening" }]),
    );
  });
});

describe("linguistics", () => {
  const english = { cultureCode: "en-US", translationCode: "en" };
  const swedish = { cultureCode: "sv-SE", translationCode: "sv" };
  const identity = { interactionId: "i", attemptId: "a", pipelineId: "lab-online" };
  // Both ways, so that a translator stage can choose by the language of the text it gets.
  const directions = [
    { source: english, target: swedish },
    { source: swedish, target: english },
  ];

  // Starts a client and sets up a pipeline with the given inputs and stages. An input or stage is
  // named by its `id`, and a stage's `input` says whose output it takes.
  async function lab(inputs: object[], stages: object[]) {
    const client = clientFor("linguistics");
    const events: Record<string, unknown>[] = [];
    client.on("LinguisticEvent", (event) => events.push(event));
    await client.start();
    // `identity` is spread last, so it goes with each message. `invoke` rather than `send` makes a
    // refusal reach the test.
    const send = (message: object) => client.invoke("Send", { ...message, ...identity });
    await send({
      type: "initialize",
      protocolVersion: 1,
      pipeline: { id: "lab-online", version: 1, inputs, stages, outputs: [] },
    });
    return { events, send };
  }

  it("detects, translates and speaks a typed text", async () => {
    // Two separate paths: "text" leads to the detector, and "sourceSegment" to the translator and
    // from there to the synthesizer.
    const { events, send } = await lab(
      [
        { id: "text", type: "text" },
        { id: "sourceSegment", type: "text" },
      ],
      [
        {
          id: "languageTextDetector",
          input: "text",
          adapter: "azure-text-language-detector-v1",
          languagePair: [english, swedish],
        },
        { id: "translator", input: "sourceSegment", adapter: "azure-translator-v1", directions },
        { id: "synthesizer", input: "translator", adapter: "azure-synthesizer-v1" },
      ],
    );
    await send({
      type: "input",
      input: { inputId: "text", value: { text: "Hej" }, operationId: "A" },
    });
    // The detector's answer "sv-SE" comes out as "sv", the translation code of that language in
    // the pair.
    const detected = {
      stageId: "languageTextDetector",
      value: { text: "Hej" },
      audioChunkCount: 0,
      languageDetection: { language: "sv", score: 0.9 },
    };
    // The exact list shows that an input sets off just the stages on its own path: no translation
    // and no sound for operation A.
    await vi.waitFor(() =>
      expect(events).toEqual([
        {
          type: "output",
          operationId: "A",
          stageId: "languageTextDetector",
          output: detected,
          ...identity,
        },
        {
          type: "complete",
          operationId: "A",
          result: { operationId: "A", outputs: [detected] },
          ...identity,
        },
      ]),
    );

    // Empties the array that the listener pushes to, so operation B can be checked by itself.
    events.length = 0;
    const value = {
      text: "Hej",
      language: "sv-SE",
      segmentId: "segment:1",
      revision: 1,
      final: true,
    };
    await send({ type: "input", input: { inputId: "sourceSegment", value, operationId: "B" } });
    await vi.waitFor(() => expect(events.at(-1)?.type).toBe("complete"));
    // The sound may come in several pieces. Put together, "Hej [sv en]" gives 11 * 60 * 48 =
    // 31,680 bytes, as 24 samples of two bytes make 48 bytes a millisecond.
    const chunks = events.filter(({ type }) => type === "audio");
    // The keys are 0, 1, 2 and so on, so the pieces must be numbered from 0 without a gap and
    // arrive in that order.
    expect(chunks.map(({ sequence }) => sequence)).toEqual([...chunks.keys()]);
    // 11 characters of 60 ms at 24 kHz.
    expect(
      Buffer.concat(chunks.map(({ data }) => Buffer.from(String(data), "base64"))),
    ).toHaveLength(11 * 60 * 48);
    const translated = { text: "Hej [sv en]", language: "en-US" };
    // The final result lists both stages in the order of the path. The synthesizer passes on the
    // text it spoke and counts its pieces of sound.
    expect(events.at(-1)).toMatchObject({
      result: {
        operationId: "B",
        outputs: [
          { stageId: "translator", value: translated, audioChunkCount: 0 },
          { stageId: "synthesizer", value: translated, audioChunkCount: chunks.length },
        ],
      },
    });
  });

  it("gives each wording of spoken text its own operation, and the final one before a pause is confirmed", async () => {
    const { events, send } = await lab(
      [{ id: "audio", type: "audio" }],
      [
        {
          id: "transcriber",
          input: "audio",
          adapter: "azure-diarizer-language-transcriber-v1",
          languagePair: [english, swedish],
        },
        { id: "translator", input: "transcriber", adapter: "azure-translator-v1", directions },
        { id: "synthesizer", input: "translator", adapter: "azure-synthesizer-v1" },
      ],
    );
    // Each piece is ten frames, 200 ms. The pieces must be numbered from 0 without a gap.
    const audio = (sequence: number) =>
      send({
        type: "audio",
        inputId: "audio",
        sequence,
        data: frames(loud, 10).toString("base64"),
      });
    await audio(0);
    await audio(1);
    // Piece 2 was due, and the error names it. The refused piece doesn't count, so the pause below
    // still gives 1 as the last.
    await expect(audio(3)).rejects.toThrow("Sound 2");
    await send({ type: "inputPaused", inputId: "audio", lastSequence: 1 });
    // Read without waiting: by the time the pause is confirmed, the wordings must have arrived.
    const wordings = events.filter(
      ({ stageId, type }) => type === "output" && stageId === "transcriber",
    );
    // The first wording covers one piece, 200 ms, and the final one both, 400 ms. The pause ends
    // the utterance, so its last wording is final.
    expect(wordings.map(({ output }) => (output as { value: object }).value)).toMatchObject([
      {
        text: "Where",
        revision: 1,
        final: false,
        language: "en-US",
        offsetMs: 0,
        durationMs: 200,
        speakerId: "Guest-1",
      },
      { text: "Where does", revision: 2, final: false },
      { text: "Where does it hurt?", revision: 3, final: true, durationMs: 400 },
    ]);
    // Three wordings, three operations, and each of them is completed, also the two that a later
    // wording replaced.
    expect(new Set(wordings.map(({ operationId }) => operationId)).size).toBe(3);
    expect(events.filter(({ type }) => type === "complete")).toHaveLength(3);
    // Only what is final is spoken.
    expect(
      new Set(events.filter(({ type }) => type === "audio").map(({ operationId }) => operationId)),
    ).toEqual(new Set([wordings[2]?.operationId]));
    await send({ type: "cancelSession" });
  });
});

describe("the line", () => {
  // The three ways to be refused: a token without a user, a user without the right, and a user
  // with the right who names no organization.
  it("lets in only who may translate, with the organization named at the start", async () => {
    await expect(clientFor("hands-free", { token: "nobody" }).start()).rejects.toThrow("401");
    await expect(clientFor("hands-free", { token: "tom" }).start()).rejects.toThrow("403");
    await expect(clientFor("hands-free", { organization: "" }).start()).rejects.toThrow("403");
  });

  // Does by hand what the client does: asks for a connection token as anna, then opens the socket
  // with it. The listeners are attached before anything can arrive, so a test may await any of the
  // promises later.
  async function socketFor(hub = "live-transcription", query = "access_token=anna") {
    const headers = { Authorization: "Bearer anna", "Organization-Id": "1" };
    const { connectionToken } = await (
      await fetch(`${origin}/hubs/${hub}/negotiate?negotiateVersion=1`, { method: "POST", headers })
    ).json();
    const socket = new WebSocket(
      `${origin.replace("http", "ws")}/hubs/${hub}?id=${connectionToken}&${query}`,
    );
    const received: string[] = [];
    // Takes the frames apart into records, so that a test doesn't depend on how the server groups
    // them.
    socket.on("message", (data) => received.push(...String(data).split("\u001e").filter(Boolean)));
    const closed = new Promise<void>((done) => socket.on("close", () => done()));
    // Resolves with the HTTP status if the server refuses the upgrade. In that case `open` stays
    // pending.
    const refused = new Promise<number | undefined>((done) =>
      socket.on("unexpected-response", (_request, response) => done(response.statusCode)),
    );
    const open = new Promise<void>((done) => socket.on("open", done));
    return { socket, received, closed, refused, open, connectionToken };
  }

  it("takes a token once, and only from its user", async () => {
    // The connection token was given to anna, and tom's access token doesn't fit it.
    expect(await (await socketFor("live-transcription", "access_token=tom")).refused).toBe(401);
    const { open, connectionToken, socket } = await socketFor();
    await open;
    // The first socket is still open here, so it is the use of the token that makes it unknown,
    // not the end of the connection.
    const again = new WebSocket(
      `${origin.replace("http", "ws")}/hubs/live-transcription?id=${connectionToken}&access_token=anna`,
    );
    again.on("error", () => {});
    expect(
      await new Promise((done) =>
        again.on("unexpected-response", (_request, response) => done(response.statusCode)),
      ),
    ).toBe(404);
    socket.close();
  });

  it("reads messages that share a frame or span several", async () => {
    const { socket, received, open } = await socketFor();
    await open;
    const call = `{"type":1,"target":"StartSession","arguments":["é"],"invocationId":"7"}\u001e`;
    // The first frame holds the handshake, a ping and the beginning of the call; the second holds
    // the rest of the call.
    const bytes = Buffer.from(`{"protocol":"json","version":1}\u001e{"type":6}\u001e${call}`);
    // The cut falls between the two bytes of "é". Decoding each frame by itself would spoil the
    // character.
    const cut = bytes.indexOf("é") + 1;
    socket.send(bytes.subarray(0, cut));
    socket.send(bytes.subarray(cut));
    await vi.waitFor(() =>
      expect(received).toEqual(["{}", `{"type":3,"invocationId":"7","result":null}`]),
    );
    // Four records were read but three messages are logged: the handshake, the call and its
    // result. The ping leaves no trace.
    expect(
      log.map(({ hub }) => [hub?.direction, (hub?.message as { type?: number }).type]),
    ).toEqual([
      ["in", undefined],
      ["in", 1],
      ["out", 3],
    ]);
    socket.close();
  });

  const hello = `{"protocol":"json","version":1}\u001e`;
  // Before the handshake is accepted, an error comes as a bare `error` object; after it, as a
  // close message of type 7. The huge frame is above the limit of 16 MiB and isn't required to get
  // any answer.
  it.each([
    ["another protocol", `{"protocol":"messagepack","version":1}\u001e`, /^\{"error":/],
    ["no handshake", `{"type":6}\u001e`, /^\{"error":/],
    ["broken JSON", `${hello}{"type":1,\u001e`, /"type":7,"error"/],
    ["null", `${hello}null\u001e`, /"type":7,"error"/],
    [
      "an invocation without arguments",
      `${hello}{"type":1,"target":"StartSession"}\u001e`,
      /"type":7,"error"/,
    ],
    [
      "bad Base64",
      `${hello}{"type":1,"target":"StreamAudioChunk","arguments":["en-US"],"streamIds":["0"]}\u001e{"type":2,"invocationId":"0","item":"%%%%"}\u001e`,
      /"type":7,"error"/,
    ],
    ["a huge frame", "x".repeat(17 * 1024 * 1024), undefined],
  ])("closes after %s, and serves the next client", async (_name, sent, answer) => {
    const { socket, received, closed, open } = await socketFor();
    await open;
    socket.send(sent);
    // Waits for the end of the line, so that the last record received is the server's final word.
    await closed;
    if (answer) expect(received.at(-1)).toMatch(answer);
    // A new client on the same server shows that the failure stayed within its own connection.
    const client = clientFor("live-transcription");
    await client.start();
    // Neither name is a method of the hub. The calls fail one by one, and the connection stays
    // usable for the call after them.
    for (const target of ["constructor", "nothing"])
      await expect(client.invoke(target)).rejects.toThrow("There is no method");
    expect(await client.invoke("StartSession", {})).toBeNull();
  });
});
