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
import { CUE_RATE, drawCue } from "#/platform/conversationAudio/cues";
import { ScriptedRecognizer } from "#/testing/ScriptedRecognizer";
import { type Acoustics, FRAME_MS, PERSON, ScriptedRoom, type Word } from "#/testing/ScriptedRoom";
import { connectHandsFree, connectTranscription, type HubKind, Network } from "./hubs";

const WORD_MS = 300;
/** At the next bed, 12 dB fainter. */
const NEIGHBOUR = PERSON / 4;
const ALARM = 900;

export interface Air extends Acoustics {
  /** Talks on. The hub may write that down. */
  neighbour?: "unwritten" | "written";
  /** Short, loud, and again every 3 s. */
  alarms?: boolean;
}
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
  readonly room: ScriptedRoom;
  readonly #noises: ReturnType<typeof setInterval>[] = [];
  readonly network = new Network();

  constructor(
    { neighbour, alarms, ...acoustics }: Air,
    readonly kind: HubKind,
  ) {
    const room = new ScriptedRoom(acoustics);
    this.room = room;
    const repeat = (ms: number, make: () => void) => this.#noises.push(setInterval(make, ms));
    if (neighbour === "written")
      repeat(1000, () => void room.say("other words", { speaker: 2, level: NEIGHBOUR }));
    if (neighbour === "unwritten") repeat(1000, () => room.makeNoise(600, NEIGHBOUR, true));
    if (alarms) repeat(3000, () => room.makeNoise(250, ALARM));
  }

  leave(): void {
    for (const noise of this.#noises) clearInterval(noise);
    this.room.close();
  }

  readonly world = () => ({
    room: this.room,
    network: this.network,
    kind: this.kind,
    onFrame: (at: number) => void this.record.heardAt.push(at),
    onRequest: (text: string) => void this.record.requests.push({ at: Date.now(), text }),
  });

  async say(length: number[], { level = PERSON, isPatient = true, side = 0 } = {}): Promise<void> {
    const { sentences } = this.record;
    const said: Sentence = { words: [], from: Date.now(), to: Infinity, isPatient };
    const number = sentences.push(said);
    if (number === 2 && this.kind.outage)
      void wait(500).then(() => this.network.fail(this.kind.outage!));
    for (const [at, ms] of length.entries()) {
      if (at % 2 === 0) {
        const count = Math.max(1, Math.round(ms / WORD_MS));
        const words = Array.from({ length: count }, (_, n) => `w${number}.${at}${n}`);
        said.words.push(...this.room.say(words, { speaker: side, level, wordMs: ms / count }));
      }
      await wait(ms);
    }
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
        capture: this.room.microphone,
        play: this.room.play,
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
    this.leave();
  }

  async #speak(text: string, onStarted?: () => void): Promise<void> {
    const turn = this.room.voice.take();
    this.#turn = turn;
    await wait(100);
    if (!turn.signal.aborted) {
      onStarted?.();
      const voice = { text, from: Date.now(), to: Infinity, isWhole: false };
      this.record.voices.push(voice);
      await this.room.speak(text, turn);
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
    createRecorder: () => new AudioRecorderController(this.room.microphone, this.#createSession),
    createTranscription: (options) => new LiveTranscription(this.#hub, options),
    transcribeRecording: async (audio) => {
      await this.network.pass("up");
      const written: string[] = [];
      const take = ({ text, isFinal }: { text: string; isFinal: boolean }) =>
        isFinal && written.push(text);
      const ear = new ScriptedRecognizer(
        this.room,
        { pauseMs: 500, mostWords: this.kind.clauseWords },
        take,
      );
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
    this.leave();
  }

  #cue(): void {
    const turn = this.room.voice.take();
    void this.room.loudspeaker.open(CUE_RATE, 1, turn).then(async (stream) => {
      stream.write(drawCue("resume"));
      await stream.finish();
      turn.end();
    });
  }
}
