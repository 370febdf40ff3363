/*
 * Runs inside the browser and exercises the real microphone, playback and conversation audio, so
 * that a journey can judge the returned numbers and words. The functions end up on window, where
 * code evaluated in the page can call them. transcribe and converse release the microphone even
 * when a step fails. converse and loseMicrophones share one handsFreeAudio, so they must not run
 * at the same time.
 */
import { HubConnectionBuilder, LogLevel, Subject } from "@microsoft/signalr";
import type { AudioCapture } from "#/platform/audioCapture/types";
import type { Play } from "#/platform/audioPlayback/types";
import type { ConversationAudio } from "#/platform/conversationAudio/types";
import { voice } from "#/platform/voice/voice";

// The journeys are type-checked for Node, which must not see the phones' variants: their globals clash with its own.
const { audioCapture } = (await import("#/platform/audioCapture" as string)) as {
  audioCapture: AudioCapture;
};
/**
 * The cast to string hides the path from the type checker, so the type of the result has to be
 * written out.
 */
const { handsFreeAudio } = (await import("#/platform/conversationAudio" as string)) as {
  handsFreeAudio: ConversationAudio;
};
const { play } = (await import("#/platform/audioPlayback" as string)) as { play: Play };

const LONGEST_WAIT_MS = 15_000;
const STREAM_INTERVAL_MS = 250;

interface Heard {
  partial: string[];
  final: string;
}

/**
 * Goes byte by byte, as btoa takes characters up to 255 and a large chunk could be too long for a
 * single call with all its bytes.
 */
function base64(chunks: Uint8Array[]): string {
  let text = "";
  for (const chunk of chunks) for (const byte of chunk) text += String.fromCharCode(byte);
  return btoa(text);
}

/** Streams the microphone to the hub until one sentence is recognized. */
async function transcribe(token: string, organizationId: number, culture: string): Promise<Heard> {
  const hub = new HubConnectionBuilder()
    .withUrl("/hubs/live-transcription", {
      accessTokenFactory: () => token,
      headers: { "Organization-Id": String(organizationId) },
    })
    .configureLogging(LogLevel.Warning)
    .build();
  const partial: string[] = [];
  hub.on("RecognizingSpeech", (text: string) => partial.push(text));
  // Listens before the hub starts, so no early text or close is missed. The first outcome counts:
  // the close caused by hub.stop later can't change a result that has arrived.
  const final = new Promise<string>((resolve, reject) => {
    hub.on("RecognizedSpeech", resolve);
    hub.onclose((error) => reject(error ?? new Error("The hub closed the connection.")));
    setTimeout(() => reject(new Error("The hub sent no text.")), LONGEST_WAIT_MS);
  });

  await hub.start();
  const sound = new Subject<string>();
  // send doesn't wait for the hub method to finish. That matters because the stream is still empty
  // and ends only after the text has come.
  await hub.send("StreamAudioChunk", culture, sound, organizationId);
  let heard: Uint8Array[] = [];
  const capture = await audioCapture.start({ onChunk: ({ pcm }) => void heard.push(pcm) });
  // Collects chunks and sends them together every 250 ms. Nothing can arrive between encoding and
  // emptying the list, since both happen in one turn.
  const sending = setInterval(() => {
    sound.next(base64(heard));
    heard = [];
  }, STREAM_INTERVAL_MS);
  try {
    return { final: await final, partial };
  } finally {
    // Stops from the source onwards: no more sending, then the microphone, then the stream. The
    // hub goes last, because the end of the stream still travels over it.
    clearInterval(sending);
    await capture.stop();
    sound.complete();
    await hub.stop();
  }
}

/** Plays a recording and returns its duration in milliseconds. */
async function playToEnd(address: string): Promise<number> {
  let started = 0;
  // The clock starts when the sound does, so loading time isn't part of the duration.
  await play(address, voice.take(), { onStarted: () => (started = performance.now()) });
  return performance.now() - started;
}

/**
 * Counts the chunks that a conversation's device records during silence, a cue and a recording, and while it is
 * muted.
 */
async function converse(address: string): Promise<Record<string, number>> {
  let heard = 0;
  // The step is already running when it is passed in, but the count is read in the same turn,
  // before a chunk can be delivered.
  const count = async (step: Promise<unknown>) => {
    const before = heard;
    await step;
    return heard - before;
  };
  const pause = () => new Promise((resolve) => setTimeout(resolve, 400));
  handsFreeAudio.onChunk(() => (heard += 1));
  await handsFreeAudio.startCapture({ outboundAudioSuppressed: false });
  try {
    // The awaits run from top to bottom, so the steps don't overlap. The last one starts counting
    // after muting has finished, which keeps chunks from the switch out of its number.
    return {
      silent: await count(pause()),
      cue: await count(handsFreeAudio.playResumeListeningCue({ preserveCapture: true })),
      recording: await count(handsFreeAudio.playGeneratedAudio(address, { preserveCapture: true })),
      suppressed: await handsFreeAudio.setOutboundAudioSuppressed(true).then(() => count(pause())),
    };
  } finally {
    await handsFreeAudio.cleanup();
  }
}

/** Takes the microphone away in each possible way, and returns how the conversation's device reports it. */
async function loseMicrophones(): Promise<Record<string, string>> {
  const { mediaDevices } = navigator;
  const tracks: MediaStreamTrack[] = [];
  let isMuted = false;
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  // Wraps the browser's function to keep hold of each track that the app opens, as the events must
  // be sent to the app's own track.
  mediaDevices.getUserMedia = async (wanted) => {
    const stream = await open(wanted);
    const [track] = stream.getAudioTracks();
    // muted is read-only in browsers, so a getter on the track itself takes its place and follows
    // isMuted.
    Object.defineProperty(track, "muted", { get: () => isMuted });
    tracks.push(track!);
    return stream;
  };
  const lose = async (event: string) => {
    await handsFreeAudio.startCapture({ outboundAudioSuppressed: false });
    const outcome = new Promise<string>((resolve) => {
      handsFreeAudio.onCaptureInterrupted((whenBack) => void whenBack.then(() => resolve("back")));
      handsFreeAudio.onCaptureLost(() => resolve("lost"));
    });
    const count = tracks.length;
    tracks.at(-1)!.dispatchEvent(new Event(event));
    const outcomeName = await outcome;
    await handsFreeAudio.cleanup();
    // Tells how many microphones were opened after the loss: with 1 track before and 2 afterwards,
    // a recovery reads "back after 1".
    return `${outcomeName} after ${tracks.length - count}`;
  };
  const unplugged = await lose("ended");
  const borrowed = await lose("mute");
  // The flag turns after 500 ms and the wait after the start lasts 600 ms, so the track is sure to
  // report muted when the event comes. In the "mute" case above, it still reported false.
  setTimeout(() => (isMuted = true), 500);
  await handsFreeAudio.startCapture({ outboundAudioSuppressed: false });
  await new Promise((resolve) => setTimeout(resolve, 600));
  const inCall = await new Promise<string>((resolve) => {
    handsFreeAudio.onCaptureLost(() => resolve("lost"));
    tracks.at(-1)!.dispatchEvent(new Event("mute"));
  });
  // Browsers report a microphone that another program holds with this error.
  mediaDevices.getUserMedia = () => Promise.reject(new DOMException("in use", "NotReadableError"));
  const permission = await audioCapture.requestPermission();
  // Both outcomes become text: a refusal gives its reason, and an unexpected success would show up
  // as the capture turned into a string.
  const refusal = await audioCapture
    .start({ onChunk: () => {} })
    .then(String, (error: { reason: string }) => error.reason);
  return { unplugged, borrowed, inCall, inUse: `${permission}, ${refusal}` };
}

export const devicePage = { transcribe, playToEnd, converse, loseMicrophones };
Object.assign(window, { devicePage });
