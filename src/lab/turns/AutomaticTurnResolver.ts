import type { TranscriptionResult } from "#/offline/contract/pipelineExecutor";
import { HANDS_FREE_PCM_FRAME_SIZE_BYTES, joinBytes } from "#/platform/pcm/frames";
import {
  BYTES_PER_MS,
  pcmLevel,
  LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD,
} from "#/platform/pcm/samples";
import { speakerOf } from "../segments/speakerOf";
import type { ResolvedAudio, TurnResolver } from "./turnResolver";
import { MAX_TURN_SILENCE_TIMEOUT_MS, MIN_TURN_SILENCE_TIMEOUT_MS } from "#/state/settingsSection";

const hasVoiceActivity = (frame: Uint8Array) =>
  pcmLevel(frame) > LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD;

/** Ends a turn once it was silent for long enough after somebody spoke. */
export class AutomaticTurnResolver implements TurnResolver {
  isSpeaking = false;
  /** Loud enough in this turn to tell speech from silence by itself. */
  #isLoud = false;
  #silenceMs = 0;
  /** Less than a frame of the last chunk. */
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
      if (speech ?? hasVoiceActivity(frame)) {
        this.isSpeaking = this.#isLoud = hasSpeech = true;
        this.#silenceMs = 0;
      } else if (this.isSpeaking) {
        this.#silenceMs += frameBytes / BYTES_PER_MS;
        hasEnded = this.#silenceMs >= this.#timeoutMs;
        this.isSpeaking = !hasEnded;
        this.#isLoud &&= !hasEnded;
      }
    }
    this.#remainder = hasEnded ? new Uint8Array() : bytes.slice(end);
    return { audio: bytes.subarray(0, end), hasSpeech, hasEnded };
  }

  observeWords(): void {
    if (this.#isLoud) return;
    this.isSpeaking = true;
    this.#silenceMs = 0;
  }

  observeSpeakerEvidence({ final, speakerId, offsetMs }: TranscriptionResult): boolean {
    const id = speakerOf(speakerId);
    const last = this.#lastSpeaker;
    if (!final || !id || offsetMs < (last?.offsetMs ?? 0)) return false;
    this.#lastSpeaker = { id, offsetMs };
    return last !== undefined && last.id !== id;
  }

  finishTurn(): void {
    this.isSpeaking = this.#isLoud = false;
    this.#silenceMs = 0;
    this.#remainder = new Uint8Array();
  }
}
