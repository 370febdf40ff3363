import type { ConversationSettings } from "../ConversationMeans";
import type { HandsFreeAudioAdapter } from "../HandsFreeAudioAdapter";
import {
  CLIENT_TTS_REQUIRED_AUDIO_SOURCE,
  type HandsFreePlaybackRequestedPayload,
} from "../hub/protocol";
import type { Transcript } from "../turns/Transcript";
import {
  changePart,
  findTurnByBackendId,
  type HandsFreeConversationTurn,
  markTurnHeard,
  markTurnPlaybackStarted,
  translationOf,
} from "../turns/turns";
import type { HubSounds } from "./HubSounds";

/** A translation to speak, with the callbacks of its progress. */
interface VoiceRequest {
  /** The turn's name in the app. */
  name: string;
  audio: HandsFreePlaybackRequestedPayload;
  /** Reports the start to the hub. Gives false if the request was withdrawn. */
  reportStart(): Promise<boolean>;
  onHeard(): void;
  /** Gives false once the user has stopped it. */
  isCurrent(): boolean;
}

export interface VoiceMeans {
  audio: Pick<HandsFreeAudioAdapter, "speak" | "playSound" | "cancelPlayback">;
  sounds: Pick<HubSounds, "prepare">;
  transcript: Pick<Transcript, "talk" | "change" | "whenChecked">;
  clientSessionId: string;
  getSettings(): Pick<ConversationSettings, "organizationId">;
}

/** No machine speaks the language. */
export class MissingVoice extends Error {
  override message = "missing_audio_payload";
}

/** Speaks the translation of a turn, with all that has joined its bubble. */
export class TurnVoice {
  /** What is being spoken or prepared. */
  #spoken?: { name: string; text: string };

  constructor(private readonly means: VoiceMeans) {}

  /** Gives false if the hub has withdrawn the request. Fails if the voice doesn't reach its end. */
  async speak(request: VoiceRequest): Promise<boolean> {
    const { transcript } = this.means;
    const { name, isCurrent } = request;
    try {
      const isWanted = await this.#speakOnce(request);
      if (isCurrent()) await transcript.whenChecked(name);
      if (!isWanted || !isCurrent()) return isWanted;
    } catch (error) {
      if (!isCurrent() || !this.#isOutdated()) throw error;
    }
    const { text } = this.#spoken ?? {};
    if (!this.#isOutdated()) {
      const turn = findTurnByBackendId(transcript.talk, name);
      if (turn) transcript.change((talk) => markTurnHeard(talk, turn.id, text));
      return true;
    }
    // Speaks the corrected text, too. The hub's sound, if there is one, still has the wrong words.
    return this.speak({ ...request, audio: { audioSource: CLIENT_TTS_REQUIRED_AUDIO_SOURCE } });
  }

  /** The hub has corrected or added a text. If its bubble is being spoken, the voice begins again. */
  async correct(): Promise<void> {
    if (this.#spoken) await this.means.transcript.whenChecked(this.#spoken.name);
    if (this.#isOutdated()) await this.means.audio.cancelPlayback().catch(() => undefined);
  }

  #isOutdated(): boolean {
    const turn = findTurnByBackendId(this.means.transcript.talk, this.#spoken?.name);
    return !!turn && translationOf(turn) !== this.#spoken?.text;
  }

  async #speakOnce(request: VoiceRequest): Promise<boolean> {
    const { transcript, sounds } = this.means;
    const { name, audio, isCurrent } = request;
    this.#spoken = undefined;
    await transcript.whenChecked(name);
    const turn = findTurnByBackendId(transcript.talk, name);
    const text = turn && translationOf(turn);
    if (!isCurrent()) return true;
    if (!text) throw new Error("missing_audio_payload");
    this.#spoken = { name, text };
    // The hub's sound has only one turn of the bubble.
    if (audio.audioSource === CLIENT_TTS_REQUIRED_AUDIO_SOURCE || turn.parts.length > 1)
      return this.#synthesize(turn, text, request);
    const sound = await sounds.prepare(audio);
    if (!isCurrent()) return true;
    if (!sound) throw new Error("missing_audio_payload");
    transcript.change((talk) => changePart(talk, name, (part) => ({ ...part, sound })));
    if (!(await request.reportStart())) return false;
    if (!isCurrent()) return true;
    this.#start(turn, request);
    await this.means.audio.playSound(sound);
    return true;
  }

  async #synthesize(
    turn: HandsFreeConversationTurn,
    text: string,
    request: VoiceRequest,
  ): Promise<boolean> {
    const { audio, clientSessionId, getSettings } = this.means;
    const { reportStart, isCurrent } = request;
    const cultureCode = turn.into.voiceCultureCode;
    if (!cultureCode) {
      // The next turn gets a bubble of its own, as this one is done.
      this.means.transcript.change((talk) => markTurnPlaybackStarted(talk, turn.id));
      throw new MissingVoice();
    }
    const playbackId = `hands-free-auto-${turn.id}`;
    const onStarted = () => {
      if (!isCurrent()) return;
      this.#start(turn, request);
      // Half a sentence would be worse than one that the hub has withdrawn.
      void reportStart();
    };
    const { organizationId } = getSettings();
    const speech = { clientSessionId, organizationId, playbackId, text, cultureCode };
    await audio.speak({ ...speech, onStarted });
    return true;
  }

  #start(turn: HandsFreeConversationTurn, { onHeard }: VoiceRequest): void {
    this.means.transcript.change((talk) => markTurnPlaybackStarted(talk, turn.id));
    onHeard();
  }
}
