import type { Id } from "#/services/records";
import type { HandsFreeAudioAdapter } from "../listening/HandsFreeAudioAdapter";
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

/** What is to be spoken, and who wants to know of it. */
interface VoiceRequest {
  /** Of the turn. */
  name: string;
  audio: HandsFreePlaybackRequestedPayload;
  /** Whether the hub lets it be heard. Where the app speaks itself, it's asked with the first sound. */
  askHub(): Promise<boolean>;
  onHeard(): void;
  /** Nothing else is to be heard by now. */
  isCurrent(): boolean;
}

interface VoiceMeans {
  audio: Pick<HandsFreeAudioAdapter, "speak" | "playSound" | "cancelPlayback">;
  sounds: Pick<HubSounds, "prepare">;
  transcript: Pick<Transcript, "talk" | "change" | "whenChecked">;
  getIds(): { clientSessionId: string; organizationId?: Id };
}

/** No machine speaks the language. */
export class MissingVoice extends Error {
  override message = "missing_audio_payload";
}

/** Speaks the translation of a turn, with all that has joined its bubble. */
export class TurnVoice {
  /** What is heard, or will be in a moment. */
  #spoken?: { name: string; text: string };

  constructor(private readonly means: VoiceMeans) {}

  /** Gives false when it wasn't wanted. Fails when it can't be heard to its end. */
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
    // Nobody should go by the wrong word. A sound of the hub's was that of the former ones.
    return this.speak({ ...request, audio: { audioSource: CLIENT_TTS_REQUIRED_AUDIO_SOURCE } });
  }

  /** The hub has corrected something: if that is being spoken, it begins anew. */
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
    // The hub's sound is that of one turn, and nobody has heard the others of its bubble.
    if (audio.audioSource === CLIENT_TTS_REQUIRED_AUDIO_SOURCE || turn.parts.length > 1)
      return this.#synthesize(turn, text, request);
    const sound = await sounds.prepare(audio);
    if (!isCurrent()) return true;
    if (!sound) throw new Error("missing_audio_payload");
    transcript.change((talk) => changePart(talk, name, (part) => ({ ...part, sound })));
    if (!(await request.askHub())) return false;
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
    const { audio, getIds } = this.means;
    const { askHub, isCurrent } = request;
    const cultureCode = turn.into.voiceCultureCode;
    if (!cultureCode) {
      // What is said next isn't held together with what nobody will hear.
      this.means.transcript.change((talk) => markTurnPlaybackStarted(talk, turn.id));
      throw new MissingVoice();
    }
    const playbackId = `hands-free-auto-${turn.id}`;
    const onStarted = () => {
      if (!isCurrent()) return;
      this.#start(turn, request);
      // Whatever it answers, people hear the sentence to its end.
      void askHub();
    };
    await audio.speak({ ...getIds(), playbackId, text, cultureCode, onStarted });
    return true;
  }

  #start(turn: HandsFreeConversationTurn, { onHeard }: VoiceRequest): void {
    this.means.transcript.change((talk) => markTurnPlaybackStarted(talk, turn.id));
    onHeard();
  }
}
