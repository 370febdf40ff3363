/*
 * Runs a client's pipeline on typed text and sound, and reports its progress as `LinguisticEvent`
 * messages. The one client method, `Send`, dispatches on the message type: `initialize` has to
 * come first and creates the session, which the other messages must then identify. Typed text
 * starts an operation directly, while sound goes to a listener that starts one for each text it
 * hears. Each operation is a `PipelineRun` whose events pass through `tell`. Cancelling the
 * session or closing the connection ends everything, and a connection can't begin again.
 */
import { randomUUID } from "node:crypto";
import type { HubDependencies } from "../contracts";
import type { Call, HubConnection, Room } from "./hubConnection";
import { Listener, type Heard } from "./listener";
import { PipelineRun, type Spoken } from "./PipelineRun";
import {
  pipelineFrom,
  transcribers,
  type Pipeline,
  type Stage,
  type StageOutput,
  type StageValue,
} from "./pipeline";
import { bytesOf, HubError, isRecord, withoutNulls, type Fields } from "./protocol";

const mostChunkBytes = 6400;

interface Session {
  identity: { interactionId: string; attemptId: string; pipelineId: string };
  pipeline: Pipeline;
  /**
   * Undefined when no stage transcribes. Such a session has no listener either and refuses sound.
   */
  transcriber?: Stage;
  listener?: Listener;
  /**
   * Counts the accepted chunks. Numbering starts at 0, so this is also the sequence number
   * expected next.
   */
  chunks: number;
  /**
   * Operations in progress by their id, kept so that they can be cancelled.
   */
  runs: Map<string, PipelineRun>;
  /** The id of the newest operation. */
  operationId?: string;
}

/** What is optional in a stage's output. */
const noValue = {
  language: null,
  segmentId: null,
  revision: null,
  final: null,
  speakerId: null,
  offsetMs: null,
  durationMs: null,
  latencies: null,
};
/**
 * The nulls come first in each spread, so a value that the stage did give replaces its null.
 */
const outputWithNulls = ({ value, ...output }: StageOutput) => ({
  languageDetection: null,
  ...output,
  value: { ...noValue, ...value },
});

function withNulls(event: Fields): Fields {
  const { output, result } = event as {
    output?: StageOutput;
    result?: { operationId: string; outputs: StageOutput[] };
  };
  return {
    ...event,
    ...(output && { output: outputWithNulls(output) }),
    ...(result && { result: { ...result, outputs: result.outputs.map(outputWithNulls) } }),
  };
}

/** The lab: runs a pipeline that the client has chosen on typed and spoken input. */
export function linguistics(connection: HubConnection, deps: HubDependencies): Room {
  const { ways } = connection;
  let session: Session | undefined;
  let ended = false;

  function tell(event: Fields): void {
    // The transcription doesn't count as a result, since an operation begins with it.
    const isResult = event.type === "output" && event.stageId !== session?.transcriber?.id;
    // Nothing is lost by dropping these, as the `complete` event carries the outputs of all
    // stages.
    if (isResult && ways.has("hasResultsAtTheEnd")) return;
    connection.send("LinguisticEvent", ways.has("sendsNulls") ? withNulls(event) : event);
  }

  function run(
    current: Session,
    operationId: string,
    ...[input, value, first, spoken]: [...Parameters<PipelineRun["from"]>, spoken?: Spoken]
  ): PipelineRun {
    const operation = new PipelineRun(
      current.pipeline,
      operationId,
      deps,
      (event) => tell({ ...event, ...current.identity }),
      spoken,
    );
    current.operationId = operationId;
    // Registered before the run starts, so that it can be cancelled from its first step on. The
    // entry goes once the run is done.
    current.runs.set(operationId, operation);
    void operation.from(input, value, first).then(() => current.runs.delete(operationId));
    return operation;
  }

  /** Each partial text of a spoken utterance is an operation of its own. */
  function listenerFor(current: Session, { id: stageId, languagePair = [] }: Stage): Listener {
    // These three variables last from one text to the next. Partial texts of an utterance share a
    // `segmentId` while `revision` counts 1, 2, 3. After the final text the next utterance gets a
    // new id and starts at 1.
    let segmentId = "";
    let revision = 0;
    let former: PipelineRun | undefined;
    return new Listener(
      deps.utterances,
      languagePair.map(({ cultureCode }) => cultureCode),
      (heard: Heard) => {
        // A newer text replaces the former one within the same utterance alone. The final text's
        // operation therefore goes on when the next utterance begins.
        if (revision === 0) segmentId = randomUUID();
        else former?.supersede();
        const value: StageValue = {
          text: heard.text,
          language: heard.utterance.languageCode,
          segmentId,
          revision: ++revision,
          final: heard.final,
          offsetMs: heard.offsetMs,
          durationMs: heard.durationMs,
          speakerId: heard.speakerId,
          latencies: { transcriptionMs: 0 },
        };
        // Reset after `value` has taken its number, so the final text still carries the highest
        // revision.
        if (heard.final) revision = 0;
        const output = { stageId, value, audioChunkCount: 0 };
        // The transcription is handed over as a finished first output, and `heard` goes along as
        // the speech behind it.
        former = run(current, randomUUID(), stageId, value, output, heard);
      },
      { ways },
    );
  }

  function initialize(message: Fields): void {
    const { interactionId, attemptId, pipelineId, protocolVersion } = message;
    // `ended` outlives the session, so `initialize` is also refused after `cancelSession`.
    if (session || ended) throw new HubError("This connection has had its session");
    if (protocolVersion !== 1) throw new HubError("Only protocolVersion 1 is known");
    if (
      typeof interactionId !== "string" ||
      typeof attemptId !== "string" ||
      typeof pipelineId !== "string"
    ) {
      throw new HubError("interactionId, attemptId and pipelineId are needed");
    }
    const pipeline = pipelineFrom(message.pipeline);
    const transcriber = pipeline.stages.find(({ adapter }) => transcribers.includes(adapter));
    session = {
      identity: { interactionId, attemptId, pipelineId },
      pipeline,
      transcriber,
      chunks: 0,
      runs: new Map(),
    };
    // Needs the finished session, because the listener's callback starts its runs in it.
    if (transcriber) session.listener = listenerFor(session, transcriber);
  }

  function input(current: Session, { input: submitted }: Fields, reply: Call["reply"]): void {
    if (
      !isRecord(submitted) ||
      typeof submitted.operationId !== "string" ||
      typeof submitted.inputId !== "string" ||
      !isRecord(submitted.value) ||
      typeof submitted.value.text !== "string"
    ) {
      throw new HubError("An input needs inputId, operationId and a value with a text");
    }
    const { inputId, operationId, value } = submitted;
    // Text may also be addressed to a transcribing stage. It then takes the place of what that
    // stage would have heard.
    const takesText =
      current.pipeline.inputs.some(({ id, type }) => id === inputId && type === "text") ||
      current.pipeline.stages.some(
        ({ id, adapter }) => id === inputId && transcribers.includes(adapter),
      );
    if (!takesText) throw new HubError("The pipeline has no such input");
    // Answers before the run starts, so the client has its reply ahead of the operation's events.
    // Invalid input has thrown by now and gets no such reply.
    reply(null);
    // Passes on just the text, a language if it is a string, and `final` if it is false. Other
    // fields of the submitted value are dropped.
    run(current, operationId, inputId, {
      text: value.text as string,
      ...(typeof value.language === "string" ? { language: value.language } : {}),
      ...(value.final === false ? { final: false } : {}),
    });
  }

  function audio(current: Session, { sequence, data }: Fields): void {
    const sound = bytesOf(data);
    if (!current.listener) throw new HubError("The pipeline takes no sound");
    if (sequence !== current.chunks)
      throw new HubError(`Sound ${current.chunks} was expected next`);
    if (sound.length === 0 || sound.length % 2 !== 0 || sound.length > mostChunkBytes)
      throw new HubError("The sound has a wrong length");
    // Counted after every check, so a refused chunk can be sent again under the same number.
    current.chunks++;
    current.listener.hear(sound);
  }

  function send({ args: [message], reply }: Call): void {
    if (!isRecord(message)) throw new HubError("Send takes one object");
    if (message.type === "initialize") return initialize(message);
    if (!session) throw new HubError("There is no session");
    const { identity } = session;
    if (
      message.interactionId !== identity.interactionId ||
      message.attemptId !== identity.attemptId ||
      message.pipelineId !== identity.pipelineId
    ) {
      throw new HubError("This is another session");
    }
    switch (message.type) {
      case "input":
        return input(session, message, reply);
      case "audio":
        return audio(session, message);
      case "inputPaused":
        // After two chunks, numbered 0 and 1, the client must name 1. If it has sent none, it must
        // name -1.
        if (message.lastSequence !== session.chunks - 1)
          throw new HubError("Some sound is missing");
        return session.listener?.finish();
      case "cancelSession":
        return end();
      case "cancelOperation":
        // An operation that is unknown or already done is passed over without an error.
        return session.runs.get(String(message.operationId))?.cancel();
      case "inputResumed":
      case "keepAlive":
        return;
      default:
        throw new HubError("There is no such message");
    }
  }

  function end(): void {
    // The listener goes first, then the runs it has started are cancelled. This also serves as
    // `closed`, and a second call finds no session and does nothing.
    session?.listener?.forget();
    for (const operation of session?.runs.values() ?? []) operation.cancel();
    session = undefined;
    ended = true;
  }

  return {
    methods: new Map([["Send", send]]),
    closed: end,
    complete(_target, [event, ...others]) {
      if (!isRecord(event)) return [event, ...others];
      // The event's own fields win over those of the session. An explicit null thus overrides the
      // default and is then removed by `withoutNulls`, which lets a sender leave out `operationId`
      // altogether.
      const full = { ...session?.identity, operationId: session?.operationId, ...event };
      return [withoutNulls(full), ...others];
    },
  };
}
