import type { TranscriptionResult } from "#/offline/contract/pipelineExecutor";
import { HANDS_FREE_PCM_FRAME_SIZE_BYTES, joinBytes } from "#/platform/pcm/frames";
import {
  BYTES_PER_MS,
  LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD,
  pcmLevel,
} from "#/platform/pcm/samples";
import { MAX_TURN_SILENCE_TIMEOUT_MS, MIN_TURN_SILENCE_TIMEOUT_MS } from "#/state/settingsSection";
import { speakerOf } from "../segments/speakerOf";
import type { ObservedWords, ResolvedAudio, TurnResolver } from "./turnResolver";

const hasVoiceActivity = (frame: Uint8Array) =>
  pcmLevel(frame) > LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD;

/** Between the texts of two words. */
const LONGEST_WORD_MS = 700;

/** Ends a turn after a given silence that follows speech. */
export class AutomaticTurnResolver implements TurnResolver {
  isSpeaking = false;
  #silenceMs = 0;
  #hasWords = false;
  #hasLoudWords = false;
  /**
   * The recogniser sends partial texts soon after the words. Then only words keep a turn open. By loudness, no turn would
   * end beside somebody who coughs every few seconds.
   */
  #tellsWords = false;
  /** The end of the last chunk, shorter than a frame. */
  #remainder = new Uint8Array();
  #lastSpeaker?: { id: string; offsetMs: number };
  readonly #timeoutMs: number;

  constructor(timeoutMs: number) {
    if (!(timeoutMs >= MIN_TURN_SILENCE_TIMEOUT_MS && timeoutMs <= MAX_TURN_SILENCE_TIMEOUT_MS))
      throw new Error("Turn silence must be between 200 and 10000 ms");
    this.#timeoutMs = timeoutMs;
  }

  get silenceRemainingMs(): number | undefined {
    if (!this.isSpeaking && this.#silenceMs === 0) return undefined;
    return Math.max(0, this.#timeoutMs - this.#silenceMs);
  }

  accept(chunk: Uint8Array, speech?: boolean): ResolvedAudio {
    const bytes = joinBytes([this.#remainder, chunk]);
    const frameBytes = speech === undefined ? HANDS_FREE_PCM_FRAME_SIZE_BYTES : bytes.length;
    let hasSpeech = false;
    let hasEnded = false;
    let end = 0;
    while (!hasEnded && end < bytes.length && end + frameBytes <= bytes.length) {
      const frame = bytes.subarray(end, end + frameBytes);
      end += frameBytes;
      const isVoiced = speech ?? hasVoiceActivity(frame);
      const ms = frameBytes / BYTES_PER_MS;
      if (isVoiced && !(this.isSpeaking && this.#tellsWords)) this.#silenceMs = 0;
      else if (this.isSpeaking) this.#silenceMs += ms;
      hasSpeech ||= isVoiced;
      this.isSpeaking ||= isVoiced;
      if (!this.isSpeaking || this.#silenceMs < this.#timeoutMs) continue;
      this.isSpeaking = false;
      hasEnded = this.#hasWords || !this.#tellsWords;
      // A cough doesn't make a turn.
      if (!hasEnded) this.#silenceMs = 0;
    }
    this.#remainder = hasEnded ? new Uint8Array() : bytes.slice(end);
    return { audio: bytes.subarray(0, end), hasSpeech, hasEnded };
  }

  observeWords({ endedAgoMs, isPartial, isLoud }: ObservedWords): void {
    // Fainter words come from the next bed. Without this, they would keep the turn open for good.
    if (this.#hasLoudWords && !isLoud) return;
    this.#hasLoudWords = isLoud;
    if (isPartial) this.#tellsWords = endedAgoMs + LONGEST_WORD_MS < this.#timeoutMs;
    this.#hasWords = true;
    this.#silenceMs = this.isSpeaking ? Math.min(this.#silenceMs, endedAgoMs) : endedAgoMs;
    this.isSpeaking = true;
  }

  observeSpeakerEvidence({ final, speakerId, offsetMs }: TranscriptionResult): boolean {
    const id = speakerOf(speakerId);
    const last = this.#lastSpeaker;
    if (!final || !id || offsetMs < (last?.offsetMs ?? 0)) return false;
    this.#lastSpeaker = { id, offsetMs };
    return last !== undefined && last.id !== id;
  }

  finishTurn(): void {
    this.isSpeaking = this.#hasWords = this.#hasLoudWords = false;
    this.#silenceMs = 0;
    this.#remainder = new Uint8Array();
  }
}
