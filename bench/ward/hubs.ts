import type { HandsFreeStartSessionRequest } from "#/hands_free/hub/protocol";
import { wait } from "#/platform/scheduling/wait";
import type { HubConnection } from "#/services/hubs/hubConnection";
import { type RecognizedText, ScriptedRecognizer } from "#/testing/ScriptedRecognizer";
import { drawSpeech } from "#/testing/ScriptedRoom";
import type { Ward } from "./Ward";

const PARTIAL_MS = 150;
const LATE_MS = 3000;

function createRecognizer(
  { room, habits, heardAt }: Ward,
  pauseMs: number,
  tell: (text: RecognizedText) => void,
): ScriptedRecognizer {
  return new ScriptedRecognizer(
    room,
    { pauseMs, mostWords: habits.clauseWords, lagMs: habits.lagMs },
    (heard) => {
      const { partialWords = 1 } = habits;
      if (heard.isFinal || heard.text.split(" ").length % partialWords === 0) tell(heard);
    },
    (at) => heardAt.push(at),
  );
}

/** Sends each text after its delay, in order. */
function inOrder({ habits }: Ward, tell: (text: RecognizedText) => unknown) {
  let last: Promise<unknown> = Promise.resolve();
  return (text: RecognizedText): void => {
    const due = wait(text.isFinal ? habits.finalMs : PARTIAL_MS);
    last = last.then(() => due).then(() => tell(text));
  };
}

export function connectTranscription(ward: Ward): HubConnection {
  let recognizer: ScriptedRecognizer | undefined;
  let newest = 0;
  return ward.line.connect(
    () => {},
    (item, upload) => {
      if (upload !== newest) {
        newest = upload;
        recognizer?.forget();
        // What a lost line brought is forgotten with it.
        const tell = inOrder(ward, ({ text, isFinal }) => {
          const event = isFinal ? "RecognizedSpeech" : "RecognizingSpeech";
          if (upload === newest) void ward.line.tell(event, text);
        });
        recognizer = createRecognizer(ward, 500, tell);
      }
      if (item === "end") recognizer?.finish();
      else recognizer?.hear(Buffer.from(item, "base64"));
    },
  );
}

/** Translates each final text, and requests its playback after the silence that the app has set. */
export function connectHandsFree(ward: Ward): HubConnection {
  const { line, habits, requests } = ward;
  let session: HandsFreeStartSessionRequest | undefined;
  let recognizer: ScriptedRecognizer | undefined;
  let [sessions, streamId, sequence, turnCount] = [0, 0, 0, 0];
  let turns: Promise<unknown> = Promise.resolve();
  let voices = turns;
  let open: { audioId: string; end: () => void } | undefined;
  const place = () => ({ sessionId: `s${sessions}`, streamId, sequence: (sequence += 1) });
  const show = (state: string) => line.tell("HandsFreeStateChanged", { state });
  /** Returns a check whether the same stream is still open. Work for a former one is dropped. */
  const inThisStream = () => {
    const own = [sessions, streamId].join();
    return () => own === [sessions, streamId].join();
  };

  function write({ speaker, text, isFinal }: RecognizedText): void {
    const isWanted = inThisStream();
    const spoken = {
      languageCode: session?.languageCodes[speaker === 1 ? 1 : 0],
      speakerId: `Guest-${speaker + 1}`,
    };
    const recognize = async () => {
      if (!isWanted()) return;
      void show("recognizing");
      await line.tell("HandsFreeRecognizing", { ...place(), ...spoken, text, translations: {} });
    };
    if (!isFinal) return void wait(PARTIAL_MS).then(recognize);
    // After its last partial text, but perhaps after the start of the next sentence.
    const due = wait(Math.max(habits.finalMs, PARTIAL_MS + 20));
    const finalize = async () => {
      await due;
      if (!isWanted()) return;
      turnCount += 1;
      const turn = { turnId: `t${turnCount}`, sourceText: text, translatedText: `<${text}>` };
      const quietMs = session!.safeToPlayQuietWindowMs + (habits.playback === "late" ? LATE_MS : 0);
      void show("finalizing");
      const side = speaker === 1 ? "responder" : "driver";
      void line.tell("HandsFreeTurnFinalized", { ...place(), ...spoken, ...turn, speaker: side });
      if (!session?.autoplayEnabled || habits.playback === "missing") return;
      const quiet = wait(quietMs);
      voices = voices
        .then(() => quiet)
        .then(() => (isWanted() ? speak(turn.turnId, text) : undefined));
    };
    turns = turns.then(finalize);
  }

  async function speak(turnId: string, text: string): Promise<void> {
    const isWanted = inThisStream();
    const audioId = `audio of ${turnId}`;
    await new Promise<void>((end) => {
      open = { audioId, end };
      const request = { ...place(), turnId, audioId, audioSource: "client_tts_required" };
      const asked = line.tell("HandsFreePlaybackRequested", request);
      void asked.then(() => requests.push({ at: Date.now(), text }));
    });
    open = undefined;
    if (isWanted()) void show("listening");
  }

  async function answer(method: string, details: { audioId?: string } | null): Promise<boolean> {
    if (method === "StartSession") {
      session = details as HandsFreeStartSessionRequest;
      sessions += 1;
      void show("listening");
    }
    if (!method.startsWith("HandsFreePlayback")) return true;
    const isOpen = !!open && open.audioId === details?.audioId;
    const isRefused = method === "HandsFreePlaybackStarted" && habits.playback === "refused";
    if (isOpen && (isRefused || !method.endsWith("Started"))) open?.end();
    return isOpen && !isRefused;
  }

  return line.connect(answer, (item, upload) => {
    if (upload < streamId) return;
    if (upload > streamId) {
      streamId = upload;
      recognizer?.forget();
      open?.end();
      recognizer = createRecognizer(ward, session?.segmentationSilenceTimeoutMs ?? 500, write);
    }
    if (item !== "end") recognizer?.hear(Buffer.from(item, "base64"));
  });
}

interface LinguisticMessage {
  type: string;
  data?: string;
  pipeline?: { outputs: string[] };
  input?: { operationId: string; value: { text: string } };
}

/** Translates each text, and makes speech for final texts and replays. */
export function connectLinguistics(ward: Ward, cultures: readonly string[]): HubConnection {
  const { line, habits, requests } = ward;
  line.isLostForGood = true;
  let envelope = {};
  let outputs: string[] = [];
  let [operations, utterances, revision] = [0, 1, 0];
  const tell = (event: object) => line.tell("LinguisticEvent", { ...envelope, ...event });

  async function work(operationId: string, text: string, speaker: number, synthesizer?: string) {
    const given: object[] = [];
    const give = (stageId: string, value: object, audioChunkCount = 0) => {
      const output = { stageId, value, audioChunkCount };
      given.push(output);
      return tell({ type: "output", operationId, stageId, output });
    };
    const value = { text: `<${text}>`, language: cultures[speaker === 1 ? 0 : 1] };
    if (outputs.includes("translator")) void give("translator", value);
    if (synthesizer && outputs.includes(synthesizer)) {
      if (habits.playback === "missing") return;
      if (habits.playback === "late") await wait(LATE_MS);
      const data = Buffer.from(drawSpeech(value.text)).toString("base64");
      void tell({ type: "audio", operationId, stageId: synthesizer, sequence: 0, data });
      void give(synthesizer, value, 1).then(() => requests.push({ at: Date.now(), text }));
    }
    void tell({ type: "complete", operationId, result: { operationId, outputs: given } });
  }

  const write = inOrder(ward, ({ isFinal, speaker, ...heard }) => {
    operations += 1;
    revision += 1;
    const operationId = `heard ${operations}`;
    const value = {
      ...heard,
      language: cultures[speaker === 1 ? 1 : 0],
      speakerId: `Guest-${speaker + 1}`,
      segmentId: `u${utterances}`,
      revision,
      final: isFinal,
    };
    const output = { stageId: "transcriber", value, audioChunkCount: 0 };
    void tell({ type: "output", operationId, stageId: "transcriber", output });
    void work(operationId, heard.text, speaker, isFinal ? "synthesizer" : undefined);
    if (isFinal) [utterances, revision] = [utterances + 1, 0];
  });
  const recognizer = createRecognizer(ward, 500, write);

  return line.connect((_method, message: LinguisticMessage) => {
    const { type, data, pipeline, input, ...rest } = message;
    if (pipeline) [envelope, outputs] = [rest, pipeline.outputs];
    if (type === "audio") recognizer.hear(Buffer.from(data!, "base64"));
    if (type === "inputPaused") recognizer.finish();
    if (input) void work(input.operationId, input.value.text, 0, "replaySynthesizer");
  });
}
