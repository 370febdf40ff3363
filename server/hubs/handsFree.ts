import { randomUUID } from "node:crypto";
import type { HubDependencies } from "../contracts";
import type { Call, HubConnection, Room } from "./hubConnection";
import { Listener, openingOf, type Heard } from "./listener";
import { bytesOf, HubError, isRecord, type Fields } from "./protocol";
import { frameBytes } from "../speech/wav";

const playbackMs = 30_000;

interface Session {
  id: string;
  clientSessionId: string;
  cultures: string[];
  codes: string[];
  autoplay: boolean;
  /** Number of the last change of `autoplay`. */
  autoplaySequence: number;
  listener: Listener;
}
interface Playback {
  turnId: string;
  audioId: string;
  late: NodeJS.Timeout;
}

const areTexts = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((text) => typeof text === "string" && text !== "");

/** A conversation of two languages: hears a turn, translates it and has it played before it listens on. */
export function handsFree(connection: HubConnection, deps: HubDependencies, origin: string): Room {
  let session: Session | undefined;
  let listening = false;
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

  function listen(): void {
    clearTimeout(playback?.late);
    playback = undefined;
    listening = true;
    connection.send("HandsFreeStateChanged", { state: "listening" });
  }

  function end(): void {
    clearTimeout(playback?.late);
    playback = undefined;
    session?.listener.forget();
    session = undefined;
    listening = false;
  }

  function hear(current: Session, heard: Heard): void {
    const { utterance, side, speakerId, text } = heard;
    const target = 1 - side;
    const targetCode = current.codes[target] ?? "";
    const translatedText =
      utterance.translatedText ??
      deps.translations.translate(utterance.text, current.codes[side] ?? "", targetCode)
        .translatedText;
    const languageCode = utterance.languageCode;
    if (!heard.final) {
      const translations = targetCode
        ? { [targetCode]: openingOf(translatedText, heard.share) }
        : {};
      connection.send("HandsFreeRecognizing", {
        ...cursor(),
        text,
        translations,
        languageCode,
        speakerId,
      });
      return;
    }
    listening = false;
    const turnId = randomUUID();
    connection.send("HandsFreeStateChanged", { state: "finalizing" });
    connection.send("HandsFreeTurnFinalized", {
      ...cursor(),
      turnId,
      sourceText: text,
      translatedText,
      speaker: side === 0 ? "driver" : "responder",
      translationMethod: "machine",
      sourceCultureCode: languageCode,
      targetCultureCode: current.cultures[target],
      languageCode,
      speakerId,
    });
    if (current.autoplay && translatedText.trim())
      void play(current, turnId, translatedText, target, utterance.playback);
    else listen();
  }

  /** Keeps the ears shut until the playback ends. */
  function expectPlayback(turnId: string, audioId: string): void {
    clearTimeout(playback?.late);
    listening = false;
    session?.listener.forget();
    playback = { turnId, audioId, late: setTimeout(listen, playbackMs) };
  }

  async function play(
    current: Session,
    turnId: string,
    text: string,
    target: number,
    way = "client",
  ): Promise<void> {
    const audioId = randomUUID();
    expectPlayback(turnId, audioId);
    let audio: Fields = { audioSource: "client_tts_required" };
    if (way !== "client") {
      try {
        const wav = await deps.speech.speak(text, current.cultures[target] ?? "");
        if (way === "url") deps.speech.keep(audioId, wav);
        const sound =
          way === "url"
            ? { audioUrl: `${origin}/files/speech/${audioId}.wav` }
            : { audioBase64: wav.toString("base64") };
        audio = { ...sound, audioContentType: "audio/wav" };
      } catch (error) {
        console.error("A turn can't be spoken, so the app is asked to:", error);
      }
      // Ended, or interrupted by a new stream, while the sound was made.
      if (playback?.audioId !== audioId) return;
    }
    connection.send("HandsFreePlaybackRequested", { ...cursor(), turnId, audioId, ...audio });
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
      listener: new Listener(deps.utterances, cultures, (heard) => hear(started, heard)),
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
    stream.item = (item) => {
      const frame = bytesOf(item);
      if (frame.length !== frameBytes)
        throw new HubError(`Each item must hold ${frameBytes} bytes of sound`);
      if (listening && id === streamId) session?.listener.hear(frame);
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
    if (target === "SetAutoplayEnabled" && accepted && session)
      Object.assign(session, autoplayChange(request));
    const isOver =
      (target === "SetAutoplayEnabled" && accepted && !session?.autoplay) ||
      (target === "HandsFreePlaybackStarted" && !accepted) ||
      (target === "HandsFreePlaybackCompleted" && accepted);
    if (isOver && playback) listen();
  }

  return {
    methods: new Map<string, (call: Call) => void>([
      ["StartSession", startSession],
      ["StreamAudioChunk", streamAudioChunk],
      ["SetAutoplayEnabled", ({ args, reply }) => reply(autoplayChange(args[0]) !== undefined)],
      ["HandsFreePlaybackStarted", ({ args, reply }) => reply(isOpen(args[0]))],
      ["HandsFreePlaybackCompleted", ({ args, reply }) => reply(isOpen(args[0]))],
      [
        "HandsFreePlaybackFailed",
        ({ args, reply }) => {
          reply(null);
          if (isOpen(args[0])) listen();
        },
      ],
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
      return [
        Object.fromEntries(Object.entries(full).filter(([, value]) => value !== null)),
        ...others,
      ];
    },
  };
}
