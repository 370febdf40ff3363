import { AudioRecorderController } from "#/live_translate/microphone/AudioRecorderController";
import { LiveTranscription } from "#/live_translate/microphone/LiveTranscription";
import { LiveTranscriptionHubConnectionController } from "#/live_translate/microphone/liveTranscriptionHub";
import { SpeechInput } from "#/live_translate/microphone/SpeechInput";
import { ScriptedConversation } from "#/hands_free/ScriptedConversation";
import { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import { createAudioOwnership } from "#/platform/audioSession/audioSession";
import { ConversationDevice } from "#/platform/conversationAudio/ConversationDevice";
import { base64ToUint8Array } from "#/platform/pcm/base64";
import { clock } from "#/platform/scheduling/clock";
import { wait } from "#/platform/scheduling/wait";
import { cancellation } from "#/platform/speechStream/cancellation";
import type { VoiceTurn } from "#/platform/voice/voice";
import { connectHandsFree, connectTranscription, Ear, type HubKind, Network } from "./hubs";
import { type Air, FRAME_MS, Room, VOICE, type Word } from "./Room";

const WORD_MS = 300;
export const voiceMs = (text: string) => 800 + 150 * text.split(" ").length;
/** By which people leave. */
export const gone = new Error("gone");

interface Sentence {
  words: Word[];
  from: number;
  to: number;
  /** Its speaker had waited until everybody is heard. */
  isPatient: boolean;
}
interface Span {
  from: number;
  to: number;
}

/** All that happened, for `judge`. */
export class Record {
  readonly sentences: Sentence[] = [];
  /** Each finished text that counts as what somebody said. */
  readonly texts: string[] = [];
  readonly voices: (Span & { text: string; isWhole: boolean })[] = [];
  readonly notices: Span[] = [];
  /** When the hub asked for a voice. */
  readonly requests: { at: number; text: string }[] = [];
  /** From the stop button to the text. */
  readonly waits: number[] = [];
  /** When the sound that reached the hub had sounded. */
  readonly heardAt: number[] = [];
  wantsVoices = false;
  /** Nobody was heard any more, nor told why. */
  isStuck = false;
  /** By then somebody has to know that they must say it again. */
  noticeMs = 12_000;
}

/** One conversation under way. `length`: milliseconds of speech, then of a pause, then of speech again and so on. */
export class Ward {
  readonly record = new Record();
  readonly room: Room;
  readonly network = new Network();

  constructor(
    air: Air,
    readonly kind: HubKind,
  ) {
    this.room = new Room(air);
  }

  readonly world = () => ({
    room: this.room,
    network: this.network,
    kind: this.kind,
    onFrame: (at: number) => void this.record.heardAt.push(at),
    onRequest: (text: string) => void this.record.requests.push({ at: Date.now(), text }),
  });

  async say(length: number[], { level = VOICE, isPatient = true, side = 0 } = {}): Promise<void> {
    const { sentences } = this.record;
    const sentence = sentences.length * 2 + side;
    const words: Word[] = [];
    const script = length.flatMap((ms, at) => {
      if (at % 2) return [{ ms }];
      const count = Math.max(1, Math.round(ms / WORD_MS));
      return Array.from({ length: count }, () => {
        const word = {
          text: `w${sentence}.${words.length}`,
          frames: Math.round(ms / count / FRAME_MS),
          sentence,
        };
        words.push(word);
        return { ms: ms / count, word };
      });
    });
    if (sentences.length === 1 && this.kind.outage)
      void wait(500).then(() => this.network.fail(this.kind.outage!));
    const from = Date.now();
    const said = { words, from, to: Infinity, isPatient };
    sentences.push(said);
    await this.room.say(script, level);
    said.to = Date.now();
  }

  notice(): void {
    this.record.notices.push({ from: Date.now(), to: Date.now() });
  }

  async until(isSo: () => boolean, limitMs: number): Promise<boolean> {
    for (const end = Date.now() + limitMs; Date.now() < end; await wait(FRAME_MS))
      if (isSo()) return true;
    return false;
  }
}

export class HandsFree extends Ward {
  #turn?: VoiceTurn;
  #watch?: ReturnType<typeof setInterval>;
  readonly scripted = new ScriptedConversation(clock, {
    connect: () => connectHandsFree(this.world()),
    audio: {
      device: new ConversationDevice({
        capture: this.room,
        play: (_source, turn) => this.room.play(1000, turn),
        loudspeaker: this.room.loudspeaker,
        voice: this.room.voice,
      }),
      speak: (request) => this.#speak(request.text, request.onPlaybackStart),
      cancelSpeech: async () => this.#turn?.end(),
    },
  });
  readonly talk = this.scripted.conversation;

  async begin(): Promise<void> {
    this.record.wantsVoices = true;
    this.scripted.settings.responseSpeed = "moreComplete";
    this.talk.open({ recognizerMode: HandsFreeRecognizerMode.ConversationTranscriber });
    const { notices } = this.record;
    let [isMissed, brokenOff, told] = [false, 0, 0];
    this.#watch = setInterval(() => {
      const { hasMissedAnswer, turns } = this.talk.state.get();
      if (hasMissedAnswer && !isMissed) this.notice();
      if (isMissed) notices.at(-1)!.to = Date.now();
      isMissed = hasMissedAnswer;
      const count = turns.filter(({ retry }) => retry === "asked").length;
      if (count > brokenOff) this.notice();
      brokenOff = count;
      const tells = this.scripted.events.filter((event) => event === "tells that it wasn't spoken");
      if (tells.length > told) this.notice();
      told = tells.length;
    }, 100);
    await this.talk.start();
  }

  /** People see and hear when they are listened to, and go when it doesn't come to that. */
  async whenHeard(since = 0): Promise<void> {
    const { heardAt } = this.record;
    const isHeard = () =>
      (heardAt.at(-1) ?? 0) > Math.max(since, Date.now() - 300) &&
      this.talk.state.get().activity !== "speaking";
    if (await this.until(isHeard, 25_000)) return;
    const isTold = this.scripted.events.some((event) => event.startsWith("tells"));
    this.record.isStuck = !isTold && !this.talk.state.get().hasMissedAnswer;
    throw gone;
  }

  /** Gives when the voice ended that spoke all said so far, or nothing when somebody has to say it again. */
  async whenSpoken(limitMs = 15_000): Promise<number | undefined> {
    const { voices, notices, sentences } = this.record;
    const [noticed, { words, to }] = [notices.length, sentences.at(-1)!];
    const find = () => voices.find((voice) => voice.text.includes(words.at(-1)!.text));
    const isDone = () =>
      (find()?.to ?? Infinity) < Infinity || (notices.length > noticed && Date.now() > to + 4000);
    await this.until(isDone, limitMs);
    return find()?.to;
  }

  async end(): Promise<void> {
    await wait(4000);
    if (this.talk.state.get().isActive) await this.talk.stop();
    await wait(7000);
    clearInterval(this.#watch);
    this.record.texts.push(...this.scripted.log.map(({ sourceText }) => sourceText));
    this.room.close();
  }

  async #speak(text: string, onStarted?: () => void): Promise<void> {
    const turn = this.room.voice.take();
    this.#turn = turn;
    await wait(100);
    if (!turn.signal.aborted) {
      onStarted?.();
      const voice = { text, from: Date.now(), to: Infinity, isWhole: false };
      this.record.voices.push(voice);
      await this.room.play(voiceMs(text), turn);
      voice.isWhole = !turn.signal.aborted;
      voice.to = Date.now();
    }
    const isCut = turn.signal.aborted;
    turn.end();
    if (isCut) throw cancellation();
  }
}

/** A press, what is said until the next one, and its text: in turns and in dictation. */
export class Press extends Ward {
  readonly #hub = new LiveTranscriptionHubConnectionController(async () =>
    connectTranscription(this.world()),
  );
  readonly #createSession = createAudioOwnership();
  readonly input = new SpeechInput({
    createRecorder: () => new AudioRecorderController(this.room, this.#createSession),
    createTranscription: (options) => new LiveTranscription(this.#hub, options),
    transcribeRecording: async (audio) => {
      await this.network.pass("up");
      const written: string[] = [];
      const take = ({ text, isFinal }: { text: string; isFinal: boolean }) =>
        isFinal && written.push(text);
      const ear = new Ear(this.room, { ...this.kind, pauseMs: 500 }, take);
      ear.hear(base64ToUint8Array(audio).subarray(44));
      ear.finish();
      await this.network.pass("down", 500);
      return written.length > 0
        ? { ok: true, value: written.join(" ") }
        : {
            ok: false,
            why: "refused",
            status: 400,
            words: "Speech service error: InitialSilenceTimeout",
          };
    },
    isOnline: async () => true,
    playStartCue: () => this.#cue(),
    isCueHeard: () => this.room.voice.getEcho() > 0,
    playStopCue: () => this.#cue(),
    tellSilence: () => this.notice(),
    tellRefusal: () => this.notice(),
    tellFailure: () => this.notice(),
    offerAnotherTry: async () => {
      this.notice();
      return false;
    },
  });

  async begin(): Promise<void> {
    // The notice comes with the text.
    this.record.noticeMs = Infinity;
    this.input.setParent({
      dialectCultureCode: "en-US",
      organizationId: 1,
      canRecord: true,
      longestMs: 90_000,
      longestText: 5000,
      onRequestPermissions: async () => true,
      onTextTranscribed: (text, kind) => {
        this.record.texts.push(text);
        if (kind !== "completed") this.notice();
      },
    });
    void this.input.start();
    await this.until(() => this.input.state.get().phase === "recording", 5000);
  }

  /** Nobody waits for a text behind one that has ended by itself. */
  async end(): Promise<void> {
    const from = Date.now();
    void this.input.stop();
    await this.until(() => this.input.state.get().phase === "idle", 20_000);
    this.record.waits.push(Date.now() - from);
    this.room.close();
  }

  #cue(): void {
    const turn = this.room.voice.take();
    void this.room.play(300, turn, 4700).then(() => turn.end());
  }
}
