/*
 * Runs a spoken conversation over a hub connection. The listener hands in what it hears: partial
 * texts are reported at once, while final ones queue in `turns`, are translated and finalized in
 * order, and may then enter the `playbacks` queue. A playback leaves that queue when the client
 * reports its end or failure, when its start is refused, or after a timeout. A new session or
 * stream abandons the work of the one before, which waiting code notices by comparing the session,
 * the stream id or the audio id. `ways` switches on differing behaviours.
 */
import { randomUUID } from "node:crypto";
import { setTimeout as wait } from "node:timers/promises";
import type { HubDependencies, Utterance } from "../contracts";
import type { Call, HubConnection, Room } from "./hubConnection";
import { Listener, openingOf, type Heard } from "./listener";
import { bytesOf, HubError, isRecord, withoutNulls, type Fields } from "./protocol";
import { frameBytes } from "../speech/wav";

/**
 * A client that reports no end holds up the next playback for this long. Reporting the start
 * doesn't extend it.
 */
const playbackMs = 30_000;
// The delays of other backends' hubs.
const lateListeningMs = 2000;
const lateFinalizingMs = 1000;
const latePlaybackMs = 2500;
const correctionMs = 500;
/** The allowed silences, one for each response speed that users can choose. */
const silences = [300, 650, 950];

interface Session {
  id: string;
  clientSessionId: string;
  cultures: string[];
  codes: string[];
  autoplay: boolean;
  /** Number of the last change of `autoplay`. */
  autoplaySequence: number;
  /** The silence before a turn is played, so that it doesn't interrupt a speaker who continues. */
  quietWindowMs: number;
  listener: Listener;
}
type State =
  | "listening"
  | "recognizing"
  | "finalizing"
  | "resolving_turn"
  | "synthesizing"
  | "waiting_for_playback"
  | "playing";
interface Playback {
  turnId: string;
  audioId: string;
  /** Called when the playbacks before it are over. */
  begin(): void;
}

/** How a script says that an utterance was recognized. */
const givenWith = ({ detectedLanguageCode, recognizerMode }: Utterance): Fields => ({
  detectedLanguageCode,
  recognizerMode,
});

const isSilence = (value: unknown): value is number => silences.includes(value as number);
const areTexts = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((text) => typeof text === "string" && text !== "");

/** A rough first version of a text. */
const roughly = (text: string) => text.toLowerCase().replace(/[.,;:!?¿¡]/g, "");

/**
 * A conversation in two languages. It listens all the time, while earlier turns are translated and played one after the
 * other.
 */
export function handsFree(connection: HubConnection, deps: HubDependencies, origin: string): Room {
  const { ways } = connection;
  let session: Session | undefined;
  /** The state that was reported last; undefined while `listening` has yet to be reported. */
  let state: State | undefined;
  /** The first one is running, the others wait. */
  let playbacks: Playback[] = [];
  let tooLate: NodeJS.Timeout | undefined;
  let listeningLater: NodeJS.Timeout | undefined;
  // A chain in which each turn waits for the one before, so a slow translation can't let a later
  // turn overtake. A new stream or session starts a fresh chain instead of waiting for the old
  // one.
  let turns: Promise<void> = Promise.resolve();
  let streamId = 0;
  let sequence = 0;
  let lastId = 0;
  /** Increases with each turn. */
  let generation = 1;

  // With `countsAnew`, turns and their audio draw from one counter: a first turn that is played
  // gets `1`, its audio `2`, and the next turn `3`.
  const newId = () => (ways.has("countsAnew") ? String(++lastId) : randomUUID());

  /** Recognized speech, turns and playback requests share one sequence of numbers. */
  function cursor(recognitionGeneration = generation): Fields {
    // Each call uses up a number, so a message should call this just once.
    return {
      sessionId: session?.id,
      streamId,
      sequence: ++sequence,
      clientSessionId: session?.clientSessionId,
      ...(ways.has("countsGenerations") && { recognitionGeneration }),
    };
  }

  function tell(next: State, reason?: string): void {
    // A late `listening` that is still pending would otherwise overwrite this newer state.
    clearTimeout(listeningLater);
    state = next;
    connection.send("HandsFreeStateChanged", { state, ...(reason && { reason }) });
  }

  // With `listensWithNextWords` nothing is sent. The undefined state makes `recognize` report
  // `listening` just before the next `recognizing`.
  function listen(): void {
    if (ways.has("listensLate"))
      listeningLater = setTimeout(() => tell("listening"), lateListeningMs);
    else if (ways.has("listensWithNextWords")) state = undefined;
    else tell("listening");
  }

  // Turns that are still waiting find their session gone and send nothing.
  function end(): void {
    stopPlaying();
    clearTimeout(listeningLater);
    session?.listener.forget();
    session = undefined;
  }

  function speakerOf({ text, speakerId, share }: Heard): string | undefined {
    // A late identification needs three words: `Does it hurt?` has a speaker, a final `Sí` is
    // `Unknown`, and a partial one has no speaker yet.
    const isKnown = !ways.has("identifiesSpeakersLate") || text.trim().split(/\s+/).length > 2;
    if (isKnown) return speakerId;
    return share < 1 ? undefined : "Unknown";
  }

  function hear(current: Session, heard: Heard): void {
    // Remembered now, because the stream may have changed by the time the turn reaches the head of
    // the chain.
    const stream = streamId;
    if (!heard.final) return recognize(current, heard);
    const isOver = () => session !== current || streamId !== stream;
    turns = turns.then(() => finish(current, heard, isOver));
  }

  // The sides are 0 and 1, so `1 - side` is the other language. A translation given with the
  // utterance replaces the computed one, but the computed one's delay stays.
  function translated({ codes }: Session, { utterance, side }: Heard) {
    const targetCode = codes[1 - side] ?? "";
    const { translatedText, delayMs } = deps.translations.translate(
      utterance.text,
      codes[side] ?? "",
      targetCode,
    );
    return { targetCode, translatedText: utterance.translatedText ?? translatedText, delayMs };
  }

  function recognize(current: Session, heard: Heard): void {
    const { utterance, text } = heard;
    const { targetCode, translatedText } = translated(current, heard);
    if (state === undefined) tell("listening");
    if (state === "listening") tell("recognizing");
    connection.send("HandsFreeRecognizing", {
      ...cursor(),
      text,
      translations: targetCode ? { [targetCode]: openingOf(translatedText, heard.share) } : {},
      languageCode: utterance.languageCode,
      speakerId: speakerOf(heard),
      ...givenWith(utterance),
    });
  }

  // Each wait is followed by `isOver`, because a new stream or session may begin meanwhile and its
  // events mustn't mix with this turn's.
  async function finish(current: Session, heard: Heard, isOver: () => boolean): Promise<void> {
    const { utterance, side, text } = heard;
    const target = 1 - side;
    const { translatedText, delayMs } = translated(current, heard);
    if (ways.has("finalizesLate")) await wait(lateFinalizingMs);
    if (isOver()) return;
    tell("finalizing");
    if (delayMs) await wait(delayMs);
    const turnId = newId();
    const send = (as: (text: string) => string) =>
      connection.send("HandsFreeTurnFinalized", {
        ...cursor(),
        turnId,
        sourceText: as(text),
        translatedText: as(translatedText),
        speaker: side === 0 ? "driver" : "responder",
        translationMethod: utterance.translationMethod ?? "machine",
        sourceCultureCode: utterance.languageCode,
        targetCultureCode: current.cultures[target],
        languageCode: utterance.languageCode,
        speakerId: speakerOf(heard),
        verifiedMatch: utterance.verifiedMatch,
        ...givenWith(utterance),
      });
    if (ways.has("correctsTurns") && !isOver()) {
      send(roughly);
      await wait(correctionMs);
    }
    if (isOver()) return;
    send((whole) => whole);
    tell("resolving_turn");
    // Raised after the last version is sent, so a corrected turn keeps one generation, such as 1
    // twice and then 2 for the next turn.
    const ownGeneration = generation++;
    const culture = current.cultures[target] ?? "";
    // The silence is counted from here and overlaps with making the sound and with earlier
    // playbacks. With 300 ms of silence and 200 ms of synthesis, the request goes out after 300
    // ms, not 500.
    const quiet = wait(current.quietWindowMs + (ways.has("playsLate") ? latePlaybackMs : 0));
    // Not awaited, so that the next turn can be finalized during this playback. If another
    // playback is still queued, `playNext` reports `listening` later.
    if (current.autoplay && translatedText.trim() && utterance.playback !== "none")
      void play(turnId, translatedText, culture, utterance, ownGeneration, quiet);
    else if (!playbacks.length) listen();
  }

  async function play(
    turnId: string,
    text: string,
    culture: string,
    { playback: way = "client", safeToPlay }: Utterance,
    ownGeneration: number,
    quiet: Promise<void>,
  ): Promise<void> {
    const audioId = newId();
    // Resolves at once for the only entry, otherwise when `playNext` reaches it. A waiting entry
    // removed by `stopPlaying` isn't begun, so its turn stops here.
    await new Promise<void>((begin) => {
      playbacks.push({ turnId, audioId, begin });
      if (playbacks.length === 1) begin();
    });
    if (way !== "client") tell("synthesizing");
    const sound =
      way === "client"
        ? { audioSource: "client_tts_required" }
        : await soundOf(text, culture, audioId, way);
    await quiet;
    // Ended, or interrupted by a new stream, in the meantime.
    if (playbacks[0]?.audioId !== audioId) return;
    if (safeToPlay) tell("listening", "safe_to_play_window");
    tell("waiting_for_playback");
    const request = { ...cursor(ownGeneration), turnId, audioId, ...sound };
    connection.send("HandsFreePlaybackRequested", request);
    tooLate = setTimeout(playNext, playbackMs);
  }

  function playNext(): void {
    clearTimeout(tooLate);
    playbacks.shift();
    if (playbacks[0]) playbacks[0].begin();
    else listen();
  }

  // Reports no state, so a caller that goes on listening has to call `listen` itself.
  function stopPlaying(): void {
    clearTimeout(tooLate);
    playbacks = [];
  }

  async function soundOf(
    text: string,
    culture: string,
    audioId: string,
    way: string,
  ): Promise<Fields> {
    try {
      const wav = await deps.speech.speak(text, culture);
      if (way === "url") deps.speech.keep(audioId, wav);
      const sound =
        way === "url"
          ? { audioUrl: `${origin}/files/speech/${audioId}.wav` }
          : { audioBase64: wav.toString("base64") };
      return { ...sound, audioContentType: "audio/wav" };
    } catch (error) {
      console.error("A turn can't be spoken, so the app is asked to:", error);
      return { audioSource: "client_tts_required" };
    }
  }

  function startSession({ args: [request], reply }: Call): void {
    if (
      !isRecord(request) ||
      !areTexts(request.languageCodes) ||
      request.languageCodes.length !== 2 ||
      !areTexts(request.translationLanguageCodes) ||
      typeof request.clientSessionId !== "string" ||
      !request.clientSessionId
    ) {
      throw new HubError(
        "StartSession needs two languages, their translation codes and a clientSessionId",
      );
    }
    const {
      segmentationSilenceTimeoutMs: endingSilenceMs,
      safeToPlayQuietWindowMs: quietWindowMs,
    } = request;
    if (!isSilence(endingSilenceMs) || !isSilence(quietWindowMs))
      throw new HubError(`StartSession needs its two silences, each ${silences.join(", ")} ms`);
    // Comes after the checks, so a refused request leaves the running session as it was.
    end();
    const cultures = request.languageCodes;
    // The list leaves out languages without a code, so a short one doesn't show which language is missing.
    const given = request.translationLanguageCodes;
    // Given one code for two languages, both are looked up anew rather than guessing whose code it
    // is.
    const codes =
      given.length === 2
        ? given
        : cultures.map((culture) => deps.translations.translationCodeOf(culture));
    const started: Session = {
      id: randomUUID(),
      clientSessionId: request.clientSessionId,
      cultures,
      codes,
      autoplay: request.autoplayEnabled === true,
      autoplaySequence: -Infinity,
      quietWindowMs,
      listener: new Listener(deps.utterances, cultures, (heard) => hear(started, heard), {
        endingSilenceMs,
        ways,
      }),
    };
    session = started;
    turns = Promise.resolve();
    streamId = 0;
    if (ways.has("countsAnew")) sequence = lastId = 0;
    reply(null);
    tell("listening");
  }

  function streamAudioChunk({ streams: [stream] }: Call): void {
    if (!stream) throw new HubError("StreamAudioChunk needs a stream");
    // Items of an older stream may still arrive after this, but their id no longer matches and
    // they are dropped.
    const id = ++streamId;
    session?.listener.forget();
    turns = Promise.resolve();
    stopPlaying();
    if (session && state !== "listening") listen();
    stream.item = (item) => {
      const frame = bytesOf(item);
      if (frame.length !== frameBytes)
        throw new HubError(`Each item must hold ${frameBytes} bytes of sound`);
      if (id === streamId) session?.listener.hear(frame);
    };
  }

  /** The requested change, if it is for this conversation and newer than the last one. */
  function autoplayChange(
    request: unknown,
  ): Pick<Session, "autoplay" | "autoplaySequence"> | undefined {
    if (!session || !isRecord(request)) return undefined;
    const { autoplayEnabled: autoplay, clientSequence: autoplaySequence } = request;
    // If changes arrive as 1, 3, 2, the last is refused, so an old setting can't undo a newer one.
    return typeof autoplay === "boolean" &&
      typeof autoplaySequence === "number" &&
      autoplaySequence > session.autoplaySequence &&
      request.clientSessionId === session.clientSessionId
      ? { autoplay, autoplaySequence }
      : undefined;
  }

  // Compares with the head of the queue, so a report on a playback that has ended or still waits
  // is refused.
  const isOpen = (ack: unknown) =>
    isRecord(ack) && playbacks[0]?.turnId === ack.turnId && playbacks[0]?.audioId === ack.audioId;

  // Acts on the answer that was given, not on the method's own result, because a test can script
  // it: a refused start ends the playback although the ids match.
  function answered(target: string, [request]: unknown[], result: unknown): void {
    const accepted = result === true;
    if (target === "SetAutoplayEnabled" && accepted && session) {
      Object.assign(session, autoplayChange(request));
      if (playbacks.length && !session.autoplay) {
        stopPlaying();
        listen();
      }
    }
    if (!isOpen(request)) return;
    if (target === "HandsFreePlaybackStarted" && accepted) tell("playing");
    else if (target.startsWith("HandsFreePlayback")) playNext();
  }

  return {
    methods: new Map<string, (call: Call) => void>([
      ["StartSession", startSession],
      ["StreamAudioChunk", streamAudioChunk],
      ["SetAutoplayEnabled", ({ args, reply }) => reply(autoplayChange(args[0]) !== undefined)],
      [
        "HandsFreePlaybackStarted",
        ({ args, reply }) => reply(isOpen(args[0]) && !ways.has("refusesToPlay")),
      ],
      ["HandsFreePlaybackCompleted", ({ args, reply }) => reply(isOpen(args[0]))],
      ["HandsFreePlaybackFailed", () => {}],
      ["StopSession", end],
    ]),
    closed() {
      session?.listener.close();
      end();
    },
    answered,
    // Completes an event that a test sends: its own values win over the cursor's. A `sequence` of
    // 40 raises the counter, so the next message gets 41.
    complete(target, args) {
      const [payload, ...others] = args;
      if (!isRecord(payload) || target === "HandsFreeStateChanged") return args;
      const full: Fields = { ...cursor(), ...payload };
      if (typeof full.sequence === "number") sequence = Math.max(sequence, full.sequence);
      if (target === "HandsFreePlaybackRequested") {
        stopPlaying();
        const [turnId, audioId] = [String(full.turnId), String(full.audioId)];
        // Takes the place of the whole queue, so the client's reports on it are accepted. It
        // counts as running already, hence the empty `begin`.
        playbacks = [{ turnId, audioId, begin() {} }];
        tooLate = setTimeout(playNext, playbackMs);
      }
      return [withoutNulls(full), ...others];
    },
  };
}
