import { isStreamingTtsCancellation } from "#/platform/speechStream/cancellation";
import type { GeneratedAudioStatus } from "#/live_translate/speech/StreamingTtsRequest";
import { createLatestOnly } from "#/state/latestOnly";
import type { HandsFreeAudioAdapter } from "../HandsFreeAudioAdapter";
import type { HubSounds } from "./HubSounds";
import { MissingVoice } from "./TurnVoice";
import { type HandsFreeConversationTurn, translationOf } from "../turns/turns";
import type { Id } from "#/services/records";

interface ReplayMeans {
  audio: Pick<HandsFreeAudioAdapter, "speak" | "playSound" | "cancelPlayback">;
  sounds: Pick<HubSounds, "has">;
  getIds(): { clientSessionId: string; organizationId?: Id };
  onChange(): void;
  onFailure(error: unknown): void;
}

/** The texts of a bubble with the hub's sounds. Without any sound, the whole text at once. */
function getConversationReplaySegments(
  turn: HandsFreeConversationTurn,
  { has }: Pick<HubSounds, "has">,
): { text: string; sound?: string }[] {
  const text = translationOf(turn);
  if (!text) return [];
  return turn.parts.some(({ sound }) => has(sound))
    ? turn.parts.map(({ translatedText, sound }) => ({ text: translatedText, sound }))
    : [{ text }];
}

/** Speaks a bubble after a press on it, or a typed text. */
export class Replay {
  #current?: { turnId: string; status: Exclude<GeneratedAudioStatus, "idle"> };
  readonly #runs = createLatestOnly();

  constructor(private readonly means: ReplayMeans) {}

  /** The bubble that is being spoken or prepared. */
  get current() {
    return this.#current;
  }

  /** Gives whether the translation was spoken to its end. */
  async play(turn: HandsFreeConversationTurn): Promise<boolean> {
    const { audio, sounds, getIds } = this.means;
    await this.stop();
    const isCurrent = this.#runs.begin();
    this.#show({ turnId: turn.id, status: "generatingAudio" });
    const onStarted = () => {
      if (isCurrent()) this.#show({ turnId: turn.id, status: "playingAudio" });
    };
    const segments = getConversationReplaySegments(turn, this.means.sounds);
    try {
      for (const [at, segment] of segments.entries()) {
        const { text, sound } = segment;
        if (sound && sounds.has(sound)) {
          onStarted();
          await audio.playSound(sound);
        } else {
          const playbackId = `${turn.id}:${at}`;
          const cultureCode = turn.into.voiceCultureCode;
          if (!cultureCode) throw new MissingVoice();
          await audio.speak({ ...getIds(), playbackId, text, cultureCode, onStarted });
        }
        if (!isCurrent()) return false;
      }
      return segments.length > 0;
    } catch (error) {
      if (isCurrent() && !isStreamingTtsCancellation(error)) this.means.onFailure(error);
      return false;
    } finally {
      if (isCurrent()) this.#show(undefined);
    }
  }

  async stop(): Promise<void> {
    if (!this.#current) return;
    this.#runs.cancel();
    this.#show(undefined);
    await this.means.audio.cancelPlayback();
  }

  #show(current: Replay["current"]): void {
    this.#current = current;
    this.means.onChange();
  }
}
