import { LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD } from "#/platform/pcm/samples";
import type { Culture, Id } from "#/services/records";
import { createLatestOnly } from "#/state/latestOnly";
import { Watched } from "#/platform/Watched";
import type { AudioRecorderController } from "./AudioRecorderController";
import type { LiveTranscription, LiveTranscriptionOptions } from "./LiveTranscription";
import { fitWords } from "./SpokenText";

/**
 * Why a text may lack words: the app was left, the microphone was taken away, the text or the recording got too long,
 * or the hub hasn't finished it. The user has to check it before it is used.
 */
export type BreakOff = "left" | "interrupted" | "tooLong" | "unsure";

/** How a recording ended. "completed": the text is whole. */
export type TranscriptionUpdateKind = "completed" | BreakOff;

/** The settings of the next recording, and the callback for its text. */
export interface SpeechInputParent {
  dialectCultureCode?: Culture;
  organizationId?: Id;
  canRecord: boolean;
  longestMs: number;
  /** In characters. */
  longestText: number;
  onRequestPermissions: () => Promise<boolean>;
  /** Called once for each recording that has a text. */
  onTextTranscribed: (text: string, kind: TranscriptionUpdateKind) => void;
}

/** What a recording needs of the device, the backend and the screen. */
export interface SpeechInputMeans {
  createRecorder: () => AudioRecorderController;
  createTranscription: (
    options: Omit<LiveTranscriptionOptions, "transcribeRecording">,
  ) => LiveTranscription;
  isOnline: () => Promise<boolean>;
  playStartCue: () => void;
  /** Whether the microphone may pick up the start cue or its echo. */
  isCueHeard: () => boolean;
  playStopCue: (kind: "stop-good" | "stop-bad") => void;
  tellSilence: () => void;
  tellRefusal: (error: unknown) => void;
  tellFailure: () => void;
  offerAnotherTry: () => Promise<boolean>;
}

export interface SpeechInputState {
  phase: "idle" | "starting" | "recording" | "stopping";
  /** The text so far of the current recording. */
  text: string;
}

/** What ended the recording: the button, silence, another app, or a limit. */
type Stop = "pressed" | "silence" | "interrupted" | "tooLong";

const CHECK_MS = 1000;
const SILENCE_LIMIT_MS = 3500;
/** The end of a word is too soft to count as speech. */
const FAINT_END_MS = 500;

interface Recording {
  recorder: AudioRecorderController;
  transcription: LiveTranscription;
  text: string;
  startedAt: number;
  lastSpeechAt: number;
  hasSpeech: boolean;
  /** The microphone was taken away, or has lost some sound. */
  isBroken: boolean;
  check?: ReturnType<typeof setInterval>;
}

const idle: SpeechInputState = { phase: "idle", text: "" };

/** Records speech, shows its text while it grows, and hands it over at the end. */
export class SpeechInput {
  readonly state = new Watched<SpeechInputState>(idle);
  /** Loudness of the microphone; 0 when it is closed. */
  readonly level = new Watched(0);
  #recording?: Recording;
  readonly #runs = createLatestOnly();
  #parent?: SpeechInputParent;
  readonly #means: SpeechInputMeans;

  constructor(means: SpeechInputMeans) {
    this.#means = means;
  }

  setParent(parent: SpeechInputParent): void {
    this.#parent = parent;
  }

  get #phase() {
    return this.state.get().phase;
  }

  async start(): Promise<void> {
    const parent = this.#parent;
    if (this.#phase !== "idle" || !parent?.canRecord || !parent.dialectCultureCode) return;
    this.state.set({ phase: "starting", text: "" });
    const isLatest = this.#runs.begin();
    const isAllowed = await parent.onRequestPermissions().catch(() => false);
    if (!isLatest()) return;
    if (!isAllowed) return this.state.set(idle);

    const recording = this.#prepare(parent.dialectCultureCode, parent.organizationId);
    this.#recording = recording;
    // Starts together with the microphone. Speech is kept until the hub is ready.
    recording.transcription.start();
    try {
      await recording.recorder.start({
        onChunk: (pcm, level) => this.#hear(recording, pcm, level),
        onInterrupted: () => {
          recording.isBroken = true;
          void this.#end("interrupted");
        },
      });
    } catch (error) {
      if (!isLatest()) return;
      this.abandon();
      this.#means.tellRefusal(error);
      return;
    }
    if (isLatest()) this.#begin(recording);
  }

  /** Ends the recording and hands over what was said. */
  stop(): Promise<void> {
    return this.#end("pressed");
  }

  /**
   * Breaks off a running recording, as when the app is left, and hands over the text so far. Tells whether there was
   * one.
   */
  abandon(): boolean {
    const recording = this.#recording;
    if (!recording || this.#phase === "stopping") return false;
    this.#forget(recording);
    this.state.set(idle);
    this.#hand(recording, "left");
    return true;
  }

  /** The same, and also cancels a start that still waits for the permission. */
  leaveScreen(): boolean {
    const wasRecording = this.abandon();
    if (this.#phase === "starting") {
      this.#runs.cancel();
      this.state.set(idle);
    }
    return wasRecording;
  }

  /** Ends everything without handing over a text. */
  dispose(): void {
    this.#runs.cancel();
    if (this.#recording) this.#forget(this.#recording);
    this.state.set(idle);
  }

  #prepare(culture: Culture, organizationId?: Id): Recording {
    const recording: Recording = {
      recorder: this.#means.createRecorder(),
      transcription: this.#means.createTranscription({
        culture,
        organizationId,
        onText: (text) => {
          recording.text = text;
          recording.hasSpeech = true;
          recording.lastSpeechAt = Date.now();
          this.state.set({ ...this.state.get(), text });
          if (text.length > (this.#parent?.longestText ?? Infinity)) void this.#end("tooLong");
        },
        onFailedTry: () => void this.#giveUpOffline(recording),
      }),
      text: "",
      startedAt: Infinity,
      lastSpeechAt: 0,
      hasSpeech: false,
      isBroken: false,
    };
    return recording;
  }

  #begin(recording: Recording): void {
    recording.startedAt = recording.lastSpeechAt = Date.now();
    // The cue says "speak now", so it waits until every word is heard.
    this.#means.playStartCue();
    this.state.set({ ...this.state.get(), phase: "recording" });
    recording.check = setInterval(() => {
      const now = Date.now();
      if (now - recording.lastSpeechAt > SILENCE_LIMIT_MS) void this.#end("silence");
      else if (now - recording.startedAt >= (this.#parent?.longestMs ?? 0))
        void this.#end("tooLong");
    }, CHECK_MS);
  }

  #hear(recording: Recording, pcm: Uint8Array, level: number): void {
    const now = Date.now();
    const isLoud = level > LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD;
    const isCue = isLoud && this.#means.isCueHeard();
    if (isLoud) recording.lastSpeechAt = now;
    if (isLoud && !isCue) recording.hasSpeech = true;
    recording.transcription.push(pcm, isCue);
    this.level.set(level);
  }

  /** Without a network there will be no text, so tell before the user speaks, not afterwards. */
  async #giveUpOffline(recording: Recording): Promise<void> {
    if (await this.#means.isOnline()) return;
    const isUnused = this.#recording === recording && !recording.hasSpeech;
    if (!isUnused || this.#phase !== "recording") return;
    this.abandon();
    this.#means.playStopCue("stop-bad");
    this.#means.tellFailure();
  }

  async #end(stop: Stop): Promise<void> {
    const recording = this.#recording;
    if (this.#phase !== "recording" || !recording) return;
    const isLatest = this.#runs.begin();
    clearInterval(recording.check);
    this.state.set({ ...this.state.get(), phase: "stopping" });
    await recording.recorder.stop();
    if (!isLatest()) return;
    this.level.set(0);
    if (recording.hasSpeech) await this.#handOver(recording, stop, isLatest);
    else if (stop === "silence") this.#means.tellSilence();
    else this.#means.playStopCue("stop-bad");
    if (!isLatest()) return;
    recording.transcription.cancel();
    this.#recording = undefined;
    this.state.set(idle);
  }

  async #handOver(recording: Recording, stop: Stop, isLatest: () => boolean): Promise<void> {
    const { transcription } = recording;
    let isWhole = await transcription.finish();
    if (!isLatest()) return;
    const hasHubText = recording.text !== "";
    if (!hasHubText) this.#means.playStopCue("stop-bad");
    const silentMs = stop === "silence" ? SILENCE_LIMIT_MS - FAINT_END_MS : 0;
    isWhole ||= await transcription.writeAtOnce(silentMs);
    // With a text to check, the user needn't wait for the rest.
    while (!isWhole && !recording.text && isLatest() && (await this.#means.offerAnotherTry()))
      isWhole = await transcription.writeAtOnce(silentMs);
    if (!isLatest()) return;
    if (isWhole && !recording.text && stop === "silence") this.#means.tellSilence();
    const kind = recording.isBroken ? "interrupted" : stop === "tooLong" ? stop : "completed";
    const isDone = this.#hand(recording, kind === "completed" && !isWhole ? "unsure" : kind);
    if (hasHubText) this.#means.playStopCue(isDone ? "stop-good" : "stop-bad");
  }

  /** Hands over the text, and tells whether it is whole. */
  #hand({ text }: Recording, kind: TranscriptionUpdateKind): boolean {
    const fitting = fitWords(text, this.#parent?.longestText ?? Infinity);
    const told = kind === "completed" && fitting !== text ? "tooLong" : kind;
    if (fitting) this.#parent?.onTextTranscribed(fitting, told);
    return told === "completed";
  }

  #forget(recording: Recording): void {
    this.#recording = undefined;
    this.#runs.cancel();
    clearInterval(recording.check);
    recording.recorder.dispose();
    recording.transcription.cancel();
    this.level.set(0);
  }
}
