import { wait } from "#/platform/scheduling/wait";
import type { HandsFreeStartSessionRequest } from "#/hands_free/hub/protocol";
import { ScriptedHubConnection } from "#/testing/ScriptedHubConnection";
import { type RecognizedText, ScriptedRecognizer } from "#/testing/ScriptedRecognizer";
import type { ScriptedRoom } from "#/testing/ScriptedRoom";

const PARTIAL_MS = 150;
const LOST_AFTER_MS = 30_000;

export interface HubKind {
  /** From the pause to the finished text. */
  finalMs: number;
  hasNoPartials?: boolean;
  /** Ends a sentence after so many words, pause or not. */
  clauseWords?: number;
  playback?: "late" | "refused" | "missing";
  /** Beginning half a second into the second sentence. */
  outage?: { ms: number; kind: "cut" | "both" | "up" | "down" };
}

/** Between the app and its hub. What is held up comes later, in order. */
export class Network {
  connection?: ScriptedHubConnection;
  /** Completes at the end of an outage. */
  #ends: { up?: Promise<void>; down?: Promise<void> } = {};

  async pass(way: "up" | "down", ms = 0): Promise<void> {
    if (ms > 0) await wait(ms);
    await this.#ends[way];
  }

  async fail({ ms, kind }: NonNullable<HubKind["outage"]>): Promise<void> {
    const { connection } = this;
    const until = Date.now() + ms;
    if (kind !== "cut") {
      const end = wait(ms).then(() => void (this.#ends = {}));
      this.#ends = { up: kind === "down" ? undefined : end, down: kind === "up" ? undefined : end };
      if (ms < LOST_AFTER_MS || kind === "up") return;
      await wait(LOST_AFTER_MS);
    }
    connection?.lose();
    await wait(until - Date.now() + 100);
    connection?.comeBack();
  }
}

/** What a hub is given: its room, its habits, and whom to tell when sound reaches it. */
export interface HubWorld {
  room: ScriptedRoom;
  network: Network;
  kind: HubKind;
  /** When that sounded. */
  onFrame(at: number): void;
  onRequest(text: string): void;
}

export const habitsOf = ({ kind, onFrame }: HubWorld, pauseMs: number) => ({
  pauseMs,
  mostWords: kind.clauseWords,
  onFrame,
});

function connect({ network }: HubWorld, answer: (method: string, details: unknown) => unknown) {
  const connection = new ScriptedHubConnection();
  network.connection = connection;
  connection.onSend = async (method) => {
    const details = connection.sent.at(-1)?.[1];
    await network.pass("up");
    const result = await answer(method, details);
    await network.pass("down");
    return result ?? null;
  };
  let last: Promise<unknown> = Promise.resolve();
  /** One message after another, as the app has a moment for each. */
  const tell = (event: string, payload: unknown): Promise<unknown> => {
    last = last
      .then(() => network.pass("down", 1))
      .then(() => {
        if (connection.state === "Connected") connection.say(event, payload);
      });
    return last;
  };
  return { connection, tell };
}

export function connectTranscription(world: HubWorld): ScriptedHubConnection {
  let ear: ScriptedRecognizer | undefined;
  let last: Promise<unknown> = Promise.resolve();
  const { connection, tell } = connect(world, () => undefined);
  const write = ({ text, isFinal }: RecognizedText) => {
    if (!isFinal && world.kind.hasNoPartials) return;
    const due = wait(isFinal ? world.kind.finalMs : PARTIAL_MS);
    last = last
      .then(() => due)
      .then(() => tell(isFinal ? "RecognizedSpeech" : "RecognizingSpeech", text));
  };
  let newest = 0;
  connection.onItem = async (item, upload) => {
    await world.network.pass("up");
    if (upload !== newest) {
      newest = upload;
      ear?.forget();
      ear = new ScriptedRecognizer(world.room, habitsOf(world, 500), write);
    }
    if (item === "end") ear?.finish();
    else ear?.hear(Buffer.from(item, "base64"));
  };
  return connection;
}

/** Translates each finished sentence, and has it spoken after the quiet that the app asked for, one after another. */
export function connectHandsFree(world: HubWorld): ScriptedHubConnection {
  const { room, network, kind } = world;
  let session: HandsFreeStartSessionRequest | undefined;
  let ear: ScriptedRecognizer | undefined;
  let [sessions, streamId, sequence, turnsSoFar] = [0, 0, 0, 0];
  let turns: Promise<unknown> = Promise.resolve();
  let voices = turns;
  let open: { audioId: string; done: () => void } | undefined;
  const place = () => ({ sessionId: `s${sessions}`, streamId, sequence: (sequence += 1) });
  const state = (name: string) => tell("HandsFreeStateChanged", { state: name });

  const { connection, tell } = connect(world, async (method, details) => {
    if (method === "StartSession") {
      session = details as HandsFreeStartSessionRequest;
      sessions += 1;
      void state("listening");
      return true;
    }
    if (method === "SetAutoplayEnabled") return true;
    const isOpen = !!open && open.audioId === (details as { audioId?: string } | null)?.audioId;
    if (method === "HandsFreePlaybackStarted" && isOpen && kind.playback === "refused") {
      await wait(300);
      open?.done();
      return false;
    }
    if (/Playback(Completed|Failed)$/.test(method) && isOpen) open?.done();
    return isOpen;
  });

  function write({ speaker: side, text, isFinal }: RecognizedText): void {
    if (!isFinal && kind.hasNoPartials) return;
    const own = `${sessions} ${streamId}`;
    const isGone = () => own !== `${sessions} ${streamId}`;
    const speaker = {
      languageCode: session?.languageCodes[side === 1 ? 1 : 0],
      speakerId: `Guest-${side + 1}`,
    };
    const hear = async () => {
      if (isGone()) return;
      void state("recognizing");
      await tell("HandsFreeRecognizing", { ...place(), ...speaker, text, translations: {} });
    };
    if (!isFinal) return void wait(PARTIAL_MS).then(hear);
    // Behind its last partial one.
    const due = wait(Math.max(kind.finalMs, PARTIAL_MS + 20));
    turns = turns
      .then(() => due)
      .then(() => {
        if (isGone()) return;
        const turnId = `t${(turnsSoFar += 1)}`;
        const at = Date.now();
        void state("finalizing");
        const translatedText = `<${text}>`;
        const turn = { ...place(), ...speaker, turnId, sourceText: text, translatedText };
        void tell("HandsFreeTurnFinalized", {
          ...turn,
          speaker: side === 1 ? "responder" : "driver",
        });
        if (session?.autoplayEnabled && kind.playback !== "missing")
          voices = voices.then(() => speak({ turnId, text, at }, isGone));
      });
  }

  async function speak(
    { turnId, text, at }: { turnId: string; text: string; at: number },
    isGone: () => boolean,
  ): Promise<void> {
    const quietMs = session!.safeToPlayQuietWindowMs + (kind.playback === "late" ? 3000 : 0);
    await wait(Math.max(0, at + quietMs - Date.now()));
    if (isGone()) return;
    const audioId = `audio of ${turnId}`;
    await new Promise<void>((done) => {
      open = { audioId, done };
      setTimeout(done, 30_000);
      const request = { ...place(), turnId, audioId, audioSource: "client_tts_required" };
      void tell("HandsFreePlaybackRequested", request).then(() => world.onRequest(text));
    });
    open = undefined;
    if (!isGone()) void state("listening");
  }

  connection.onItem = async (item, upload) => {
    await network.pass("up");
    if (upload < streamId) return;
    if (upload > streamId) {
      streamId = upload;
      ear?.forget();
      open?.done();
      const pauseMs = session?.segmentationSilenceTimeoutMs ?? 500;
      ear = new ScriptedRecognizer(room, habitsOf(world, pauseMs), write);
    }
    if (item !== "end") ear?.hear(Buffer.from(item, "base64"));
  };
  return connection;
}
