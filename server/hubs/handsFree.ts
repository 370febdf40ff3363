import { randomUUID } from "node:crypto";
import { setTimeout as wait } from "node:timers/promises";
import type { HubDependencies, Utterance } from "../contracts";
import type { Call, HubConnection, Room } from "./hubConnection";
import { Listener, openingOf, type Heard } from "./listener";
import { bytesOf, HubError, isRecord, withoutNulls, type Fields } from "./protocol";
import { frameBytes } from "../speech/wav";

const playbackMs = 30_000;
/** One for each response speed that a user can choose. */
const silences = [300, 650, 950];

interface Session {
  id: string;
  clientSessionId: string;
  cultures: string[];
  codes: string[];
  autoplay: boolean;
  /** Number of the last change of `autoplay`. */
  autoplaySequence: number;
  /** A turn is spoken after so much quiet, lest it talk over somebody who goes on. */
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
  late: NodeJS.Timeout;
}

/** What a script says of how an utterance was recognised. */
const givenWith = ({ detectedLanguageCode, recognizerMode }: Utterance): Fields => ({
  detectedLanguageCode,
  recognizerMode,
});

const isSilence = (value: unknown): value is number => silences.includes(value as number);
const areTexts = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((text) => typeof text === "string" && text !== "");

/** A conversation of two languages: hears a turn, translates it and has it played before it listens on. */
export function handsFree(connection: HubConnection, deps: HubDependencies, origin: string): Room {
  let session: Session | undefined;
  /** Undefined while nothing that is said counts. */
  let ears: "listening" | "recognizing" | undefined;
  let playback: Playback | undefined;
  let streamId = 0;
  let sequence = 0;

  /** Recognised speech, turns and playback requests share one count. */
  function cursor(): Fields {
    return {
      sessionId: session?.id,
      streamId,
      sequence: ++sequence,
      clientSessionId: session?.clientSessionId,
    };
  }

  function tell(state: State, reason?: string): void {
    connection.send("HandsFreeStateChanged", { state, ...(reason && { reason }) });
  }

  function listen(): void {
    clearTimeout(playback?.late);
    playback = undefined;
    ears = "listening";
    tell(ears);
  }

  function end(): void {
    clearTimeout(playback?.late);
    playback = undefined;
    session?.listener.forget();
    session = undefined;
    ears = undefined;
  }

  async function hear(current: Session, heard: Heard): Promise<void> {
    const { utterance, side, speakerId, text } = heard;
    const target = 1 - side;
    const targetCode = current.codes[target] ?? "";
    const translation = deps.translations.translate(
      utterance.text,
      current.codes[side] ?? "",
      targetCode,
    );
    const translatedText = utterance.translatedText ?? translation.translatedText;
    const languageCode = utterance.languageCode;
    if (!heard.final) {
      if (ears === "listening") tell((ears = "recognizing"));
      const translations = targetCode
        ? { [targetCode]: openingOf(translatedText, heard.share) }
        : {};
      connection.send("HandsFreeRecognizing", {
        ...cursor(),
        text,
        translations,
        languageCode,
        speakerId,
        ...givenWith(utterance),
      });
      return;
    }
    ears = undefined;
    const turnId = randomUUID();
    tell("finalizing");
    if (translation.delayMs) {
      const stream = streamId;
      await wait(translation.delayMs);
      if (session !== current || streamId !== stream) return;
    }
    connection.send("HandsFreeTurnFinalized", {
      ...cursor(),
      turnId,
      sourceText: text,
      translatedText,
      speaker: side === 0 ? "driver" : "responder",
      translationMethod: utterance.translationMethod ?? "machine",
      sourceCultureCode: languageCode,
      targetCultureCode: current.cultures[target],
      languageCode,
      speakerId,
      verifiedMatch: utterance.verifiedMatch,
      ...givenWith(utterance),
    });
    tell("resolving_turn");
    if (current.autoplay && translatedText.trim() && utterance.playback !== "none")
      void play(current, turnId, translatedText, current.cultures[target] ?? "", utterance);
    else listen();
  }

  /** Keeps the ears shut until the playback ends. */
  function expectPlayback(turnId: string, audioId: string): void {
    clearTimeout(playback?.late);
    ears = undefined;
    session?.listener.forget();
    playback = { turnId, audioId, late: setTimeout(listen, playbackMs) };
  }

  async function play(
    { quietWindowMs }: Session,
    turnId: string,
    text: string,
    culture: string,
    { playback: way = "client", safeToPlay }: Utterance,
  ): Promise<void> {
    const audioId = randomUUID();
    expectPlayback(turnId, audioId);
    const quiet = wait(quietWindowMs);
    if (way !== "client") tell("synthesizing");
    const sound =
      way === "client"
        ? { audioSource: "client_tts_required" }
        : await soundOf(text, culture, audioId, way);
    await quiet;
    // Ended, or interrupted by a new stream, in the meantime.
    if (playback?.audioId !== audioId) return;
    if (safeToPlay) tell("listening", "safe_to_play_window");
    tell("waiting_for_playback");
    connection.send("HandsFreePlaybackRequested", { ...cursor(), turnId, audioId, ...sound });
    expectPlayback(turnId, audioId);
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
    end();
    const cultures = request.languageCodes;
    // Languages without a code are left out of the list, so a short one says nothing about the order.
    const given = request.translationLanguageCodes;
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
      listener: new Listener(
        deps.utterances,
        cultures,
        (heard) => void hear(started, heard),
        endingSilenceMs,
      ),
    };
    session = started;
    streamId = 0;
    reply(null);
    listen();
  }

  function streamAudioChunk({ streams: [stream] }: Call): void {
    if (!stream) throw new HubError("StreamAudioChunk needs a stream");
    const id = ++streamId;
    session?.listener.forget();
    if (session && ears !== "listening") listen();
    stream.item = (item) => {
      const frame = bytesOf(item);
      if (frame.length !== frameBytes)
        throw new HubError(`Each item must hold ${frameBytes} bytes of sound`);
      if (ears && id === streamId) session?.listener.hear(frame);
    };
  }

  /** The change that a request asks for, if it is of this conversation and newer than the last one. */
  function autoplayChange(
    request: unknown,
  ): Pick<Session, "autoplay" | "autoplaySequence"> | undefined {
    if (!session || !isRecord(request)) return undefined;
    const { autoplayEnabled: autoplay, clientSequence: autoplaySequence } = request;
    return typeof autoplay === "boolean" &&
      typeof autoplaySequence === "number" &&
      autoplaySequence > session.autoplaySequence &&
      request.clientSessionId === session.clientSessionId
      ? { autoplay, autoplaySequence }
      : undefined;
  }

  const isOpen = (ack: unknown) =>
    playback !== undefined &&
    isRecord(ack) &&
    ack.turnId === playback.turnId &&
    ack.audioId === playback.audioId;

  /** Whatever ends a playback lets the other side be heard at once. */
  function answered(target: string, [request]: unknown[], result: unknown): void {
    const accepted = result === true;
    if (target === "SetAutoplayEnabled" && accepted && session) {
      Object.assign(session, autoplayChange(request));
      if (playback && !session.autoplay) listen();
    }
    if (!isOpen(request)) return;
    if (target === "HandsFreePlaybackStarted" && accepted) tell("playing");
    else if (target.startsWith("HandsFreePlayback")) listen();
  }

  return {
    methods: new Map<string, (call: Call) => void>([
      ["StartSession", startSession],
      ["StreamAudioChunk", streamAudioChunk],
      ["SetAutoplayEnabled", ({ args, reply }) => reply(autoplayChange(args[0]) !== undefined)],
      ["HandsFreePlaybackStarted", ({ args, reply }) => reply(isOpen(args[0]))],
      ["HandsFreePlaybackCompleted", ({ args, reply }) => reply(isOpen(args[0]))],
      ["HandsFreePlaybackFailed", () => {}],
      ["StopSession", end],
    ]),
    closed: end,
    answered,
    complete(target, args) {
      const [payload, ...others] = args;
      if (!isRecord(payload) || target === "HandsFreeStateChanged") return args;
      const full: Fields = { ...cursor(), ...payload };
      if (typeof full.sequence === "number") sequence = Math.max(sequence, full.sequence);
      if (target === "HandsFreePlaybackRequested")
        expectPlayback(String(full.turnId), String(full.audioId));
      return [withoutNulls(full), ...others];
    },
  };
}
