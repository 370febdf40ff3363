import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { toWav } from "#/platform/pcm/wav";
import { SPEECH_LEVEL } from "#/platform/pcm/samples";
import type { Answer } from "#/services/askBackend";
import type { Culture } from "#/services/records";
import { createLatestOnly } from "#/state/latestOnly";
import type { AudioRecorderController } from "./AudioRecorderController";
import type { LiveTranscription, LiveTranscriptionOptions } from "./LiveTranscription";
import { isNothingHeard } from "./transcribeRecording";

/**
 * "recognizing": the utterance in progress, in place of what was told of it before. "recognized": its final
 * text. "completed": the recording is over; a text with it stands in place of all that was told.
 * "incomplete": it was broken off. What was told stands, for somebody to read before it is used.
 */
export type TranscriptionUpdateKind = "recognizing" | "recognized" | "completed" | "incomplete";

/** Whoever shows the text. */
export interface SpeechInputParent {
  dialectCultureCode?: Culture;
  organizationId?: number;
  canRecord: boolean;
  longestMs: number;
  onRequestPermissions: () => Promise<boolean>;
  onTextTranscribed: (text: string, kind: TranscriptionUpdateKind) => void;
  setIsRecording: (isRecording: boolean) => void;
  setIsTranscribing: (isTranscribing: boolean) => void;
  onPhase: (phase: SpeechInputPhase) => void;
  /** 0 when nothing is heard any more. */
  onLevel: (level: number) => void;
}

/** What a recording needs of the device, the backend and the screen. */
export interface SpeechInputMeans {
  createRecorder: () => AudioRecorderController;
  createTranscription: (options: LiveTranscriptionOptions) => LiveTranscription;
  transcribeRecording: (
    audio: string,
    culture: Culture,
    organizationId?: number,
  ) => Promise<Answer<string>>;
  isOnline: () => Promise<boolean>;
  playStartCue: () => void;
  playStopCue: (kind: "stop-good" | "stop-bad") => void;
  tellSilence: () => void;
  tellRefusal: (error: unknown) => void;
  tellFailure: () => void;
  offerAnotherTry: () => Promise<boolean>;
}

export type SpeechInputPhase = "idle" | "starting" | "recording" | "stopping";

/** For this long after the start, loud audio is taken for the start cue. */
const START_SOUND_SUPPRESSION_MS = 300;
const CHECK_MS = 1000;
const SILENCE_LIMIT_MS = 3500;

interface Recording {
  culture: Culture;
  organizationId?: number;
  recorder: AudioRecorderController;
  transcription: LiveTranscription;
  /** All of it, in case that the hub loses something. */
  audio: Uint8Array[];
  startedAt: number;
  lastSpeechAt: number;
  hasSpeech: boolean;
  hasText: boolean;
  check?: ReturnType<typeof setInterval>;
}

/** Records what somebody says, and hands over its text while it grows and at the end. */
export class SpeechInput {
  #phase: SpeechInputPhase = "idle";
  #recording?: Recording;
  readonly #runs = createLatestOnly();
  #parent?: SpeechInputParent;
  readonly #means: SpeechInputMeans;

  constructor(means: SpeechInputMeans) {
    this.#means = means;
  }

  /** Whom to tell from now on, and what holds for the next recording. */
  setParent(parent: SpeechInputParent): void {
    this.#parent = parent;
  }

  async start(): Promise<void> {
    const parent = this.#parent;
    if (this.#phase !== "idle" || !parent?.canRecord || !parent.dialectCultureCode) return;
    this.#enter("starting");
    const isLatest = this.#runs.begin();
    const isAllowed = await parent.onRequestPermissions().catch(() => false);
    if (!isLatest()) return;
    if (!isAllowed) return this.#enter("idle");

    const recording = this.#prepare(parent.dialectCultureCode, parent.organizationId);
    this.#recording = recording;
    // Beside the microphone: what is said before the hub is ready waits for it.
    recording.transcription.start();
    try {
      await recording.recorder.start({
        onChunk: (pcm, level) => this.#hear(recording, pcm, level),
        onInterrupted: () => void this.stop(),
      });
    } catch (error) {
      if (!isLatest()) return;
      this.abandon();
      this.#means.tellRefusal(error);
      return;
    }
    if (isLatest()) this.#begin(recording);
  }

  /** Ends the recording and hands over what was said. An automatic stop explains itself. */
  async stop(isAutomatic = false): Promise<void> {
    const recording = this.#recording;
    if (this.#phase === "stopping") return;
    if (this.#phase !== "recording" || !recording) return this.#parent?.setIsTranscribing(false);
    const isLatest = this.#runs.begin();
    this.#enter("stopping");
    clearInterval(recording.check);
    this.#parent?.setIsRecording(false);
    this.#parent?.setIsTranscribing(true);
    await recording.recorder.stop();
    try {
      const hasHeardAll = await recording.transcription.finish();
      if (!isLatest()) return;
      this.#parent?.onLevel(0);
      await this.#handOver(recording, hasHeardAll, isAutomatic, isLatest);
    } finally {
      if (isLatest()) {
        this.#recording = undefined;
        this.#parent?.setIsTranscribing(false);
        this.#enter("idle");
      }
    }
  }

  /**
   * Breaks off a recording that nobody has ended, as when the app is left: only what was written down by then
   * stays. Tells whether there was one.
   */
  abandon(): boolean {
    const recording = this.#recording;
    if (!recording || this.#phase === "stopping") return false;
    this.#forget(recording);
    this.#parent?.setIsRecording(false);
    if (recording.hasText) this.#parent?.onTextTranscribed("", "incomplete");
    this.#enter("idle");
    return true;
  }

  /** The same, and a question for the microphone that is still open begins nothing either. */
  leaveScreen(): boolean {
    const wasRecording = this.abandon();
    if (this.#phase === "starting") {
      this.#runs.cancel();
      this.#enter("idle");
    }
    return wasRecording;
  }

  /** Whatever is under way ends, and nothing comes of it. */
  dispose(): void {
    this.#runs.cancel();
    if (this.#recording) this.#forget(this.#recording);
    if (this.#phase === "recording") this.#parent?.setIsRecording(false);
    if (this.#phase === "stopping") this.#parent?.setIsTranscribing(false);
    this.#enter("idle");
  }

  #prepare(culture: Culture, organizationId?: number): Recording {
    const recording: Recording = {
      culture,
      organizationId,
      recorder: this.#means.createRecorder(),
      transcription: this.#means.createTranscription({
        culture,
        organizationId,
        onText: (text, isFinal) => {
          recording.hasText = recording.hasSpeech = true;
          recording.lastSpeechAt = Date.now();
          this.#parent?.onTextTranscribed(text, isFinal ? "recognized" : "recognizing");
        },
        onFailedTry: () => void this.#giveUpOffline(recording),
      }),
      audio: [],
      startedAt: Infinity,
      lastSpeechAt: 0,
      hasSpeech: false,
      hasText: false,
    };
    return recording;
  }

  #begin(recording: Recording): void {
    recording.startedAt = recording.lastSpeechAt = Date.now();
    // The cue says "speak now", so it waits until every word is heard.
    this.#means.playStartCue();
    this.#enter("recording");
    this.#parent?.setIsRecording(true);
    recording.check = setInterval(() => {
      const now = Date.now();
      const isSilent = now - recording.lastSpeechAt > SILENCE_LIMIT_MS;
      if (isSilent || now - recording.startedAt >= (this.#parent?.longestMs ?? 0))
        void this.stop(true);
    }, CHECK_MS);
  }

  #hear(recording: Recording, pcm: Uint8Array, level: number): void {
    const now = Date.now();
    const isLoud = level > SPEECH_LEVEL;
    const isSpeech = isLoud && now - recording.startedAt > START_SOUND_SUPPRESSION_MS;
    if (isLoud) recording.lastSpeechAt = now;
    if (isSpeech) recording.hasSpeech = true;
    recording.audio.push(pcm);
    recording.transcription.push(pcm, isSpeech);
    this.#parent?.onLevel(level);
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

  async #handOver(
    recording: Recording,
    hasHeardAll: boolean,
    isAutomatic: boolean,
    isLatest: () => boolean,
  ): Promise<void> {
    const hand = (text: string, kind: TranscriptionUpdateKind) =>
      this.#parent?.onTextTranscribed(text, kind);
    if (!recording.hasSpeech) {
      if (isAutomatic) this.#means.tellSilence();
      else this.#means.playStopCue("stop-bad");
    } else if (recording.hasText && hasHeardAll) {
      hand("", "completed");
      this.#means.playStopCue("stop-good");
    } else {
      const { hasText } = recording;
      if (!hasText) this.#means.playStopCue("stop-bad");
      const text = await this.#transcribeWhole(recording, isAutomatic, isLatest);
      if (!isLatest()) return;
      if (text) hand(text, "completed");
      else if (hasText) hand("", "incomplete");
      if (hasText) this.#means.playStopCue(text ? "stop-good" : "stop-bad");
    }
  }

  /** The hub lost something, but the recording still holds it. */
  async #transcribeWhole(
    { culture, organizationId, hasText, audio }: Recording,
    isAutomatic: boolean,
    isLatest: () => boolean,
  ): Promise<string> {
    const wav = uint8ArrayToBase64(toWav(audio));
    do {
      const answer = await this.#means.transcribeRecording(wav, culture, organizationId);
      if (answer.ok && answer.value) return answer.value;
      if (!isLatest()) return "";
      if (answer.ok || isNothingHeard(answer)) {
        if (isAutomatic && !hasText) this.#means.tellSilence();
        return "";
      }
    } while (await this.#means.offerAnotherTry());
    return "";
  }

  #forget(recording: Recording): void {
    this.#recording = undefined;
    this.#runs.cancel();
    clearInterval(recording.check);
    recording.recorder.dispose();
    recording.transcription.cancel();
    this.#parent?.onLevel(0);
  }

  #enter(phase: SpeechInputPhase): void {
    this.#phase = phase;
    this.#parent?.onPhase(phase);
  }
}
