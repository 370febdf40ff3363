import { LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD } from "#/platform/pcm/samples";
import type { Culture, Id } from "#/services/records";
import { createLatestOnly } from "#/state/latestOnly";
import { Watched } from "#/platform/Watched";
import type { AudioRecorderController } from "./AudioRecorderController";
import type { LiveTranscription, LiveTranscriptionOptions } from "./LiveTranscription";
import { fitWords } from "./SpokenText";

/**
 * Why a text may end in the middle of a sentence: the app was left, the microphone was taken away, there was no
 * more room or time, or words may be missing. Somebody has to read it before it is used.
 */
export type BreakOff = "left" | "interrupted" | "tooLong" | "unsure";

/** How a recording ended. "completed": its speaker had finished. */
export type TranscriptionUpdateKind = "completed" | BreakOff;

/** What holds for the next recording, and whom to tell of its text. */
export interface SpeechInputParent {
  dialectCultureCode?: Culture;
  organizationId?: Id;
  canRecord: boolean;
  longestMs: number;
  /** In characters. */
  longestText: number;
  onRequestPermissions: () => Promise<boolean>;
  /** Never without a text. */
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
  /** The cue, or its echo, may be what the microphone hears. */
  isCueHeard: () => boolean;
  playStopCue: (kind: "stop-good" | "stop-bad") => void;
  tellSilence: () => void;
  tellRefusal: (error: unknown) => void;
  tellFailure: () => void;
  offerAnotherTry: () => Promise<boolean>;
}

export interface SpeechInputState {
  phase: "idle" | "starting" | "recording" | "stopping";
  /** What has been written down of the recording under way. */
  text: string;
}

/** Pressed by hand, fallen silent, or broken off. */
type Stop = "pressed" | "silence" | "interrupted" | "tooLong";

const CHECK_MS = 1000;
const SILENCE_LIMIT_MS = 3500;

interface Recording {
  recorder: AudioRecorderController;
  transcription: LiveTranscription;
  text: string;
  startedAt: number;
  lastSpeechAt: number;
  hasSpeech: boolean;
  /** Words are missing. */
  isBroken: boolean;
  check?: ReturnType<typeof setInterval>;
}

const idle: SpeechInputState = { phase: "idle", text: "" };

/** Records what somebody says, shows its text while it grows, and hands it over at the end. */
export class SpeechInput {
  readonly state = new Watched<SpeechInputState>(idle);
  /** How loud it hears; 0 when it hears nothing any more. */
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
    // Beside the microphone: what is said before the hub is ready waits for it.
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
   * Breaks off a recording that nobody has ended, as when the app is left: only what was written down by then
   * stays. Tells whether there was one.
   */
  abandon(): boolean {
    const recording = this.#recording;
    if (!recording || this.#phase === "stopping") return false;
    this.#forget(recording);
    this.state.set(idle);
    this.#hand(recording, "left");
    return true;
  }

  /** The same, and a question for the microphone that is still open begins nothing either. */
  leaveScreen(): boolean {
    const wasRecording = this.abandon();
    if (this.#phase === "starting") {
      this.#runs.cancel();
      this.state.set(idle);
    }
    return wasRecording;
  }

  /** Whatever is under way ends, and nothing comes of it. */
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
    recording.transcription.push(pcm, isLoud && !isCue);
    this.level.set(level);
  }

  /** Without a network nothing will come of it: better said before somebody speaks than afterwards. */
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
    isWhole ||= await transcription.writeAtOnce(stop === "silence");
    // Where there are words to read, nobody waits for the rest.
    while (!isWhole && !recording.text && isLatest() && (await this.#means.offerAnotherTry()))
      isWhole = await transcription.writeAtOnce(stop === "silence");
    if (!isLatest()) return;
    if (isWhole && !recording.text && stop === "silence") this.#means.tellSilence();
    const kind = recording.isBroken ? "interrupted" : stop === "tooLong" ? stop : "completed";
    const isDone = this.#hand(recording, kind === "completed" && !isWhole ? "unsure" : kind);
    if (hasHubText) this.#means.playStopCue(isDone ? "stop-good" : "stop-bad");
  }

  /** Gives what there is, and tells whether it is what somebody said, from beginning to end. */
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
