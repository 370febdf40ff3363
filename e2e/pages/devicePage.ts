import { HubConnectionBuilder, LogLevel, Subject } from "@microsoft/signalr";
import type { AudioCapture } from "#/platform/audioCapture/types";
import type { Play } from "#/platform/audioPlayback/types";
import type { ConversationAudio } from "#/platform/conversationAudio/types";
import { voice } from "#/platform/voice/voice";

// The journeys are type-checked for Node, which must not see the phones' variants: their globals clash with its own.
const { audioCapture } = (await import("#/platform/audioCapture" as string)) as {
  audioCapture: AudioCapture;
};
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

function base64(chunks: Uint8Array[]): string {
  let text = "";
  for (const chunk of chunks) for (const byte of chunk) text += String.fromCharCode(byte);
  return btoa(text);
}

/** Streams the microphone to the hub until it has understood one sentence. */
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
  const final = new Promise<string>((resolve, reject) => {
    hub.on("RecognizedSpeech", resolve);
    hub.onclose((error) => reject(error ?? new Error("The hub closed the connection.")));
    setTimeout(() => reject(new Error("The hub sent no text.")), LONGEST_WAIT_MS);
  });

  await hub.start();
  const sound = new Subject<string>();
  await hub.send("StreamAudioChunk", culture, sound, organizationId);
  let heard: Uint8Array[] = [];
  const capture = await audioCapture.start({ onChunk: ({ pcm }) => void heard.push(pcm) });
  const sending = setInterval(() => {
    sound.next(base64(heard));
    heard = [];
  }, STREAM_INTERVAL_MS);
  try {
    return { final: await final, partial };
  } finally {
    clearInterval(sending);
    await capture.stop();
    sound.complete();
    await hub.stop();
  }
}

/** Plays a recording and gives the milliseconds from its first sound to its end. */
async function playToEnd(address: string): Promise<number> {
  let started = 0;
  await play(address, voice.take(), { onStarted: () => (started = performance.now()) });
  return performance.now() - started;
}

/** How many chunks a conversation's device hears while it is silent, gives a cue, plays a recording, and mustn't listen. */
async function converse(address: string): Promise<Record<string, number>> {
  let heard = 0;
  const count = async (step: Promise<unknown>) => {
    const before = heard;
    await step;
    return heard - before;
  };
  const pause = () => new Promise((resolve) => setTimeout(resolve, 400));
  handsFreeAudio.onChunk(() => (heard += 1));
  await handsFreeAudio.startCapture({ outboundAudioSuppressed: false });
  try {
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

export const devicePage = { transcribe, playToEnd, converse };
Object.assign(window, { devicePage });
