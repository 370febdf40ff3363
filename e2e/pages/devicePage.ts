import { HubConnectionBuilder, LogLevel, Subject } from "@microsoft/signalr";
import type { AudioCapture } from "#/platform/audioCapture/types";
import type { Play } from "#/platform/audioPlayback/types";

// The journeys are type-checked for Node, which must not see the phones' variants: their globals clash with its own.
const { audioCapture } = (await import("#/platform/audioCapture" as string)) as {
  audioCapture: AudioCapture;
};
const { play } = (await import("#/platform/audioPlayback" as string)) as { play: Play };

const LONGEST_WAIT_MS = 15_000;
const STREAM_INTERVAL_MS = 250;

export interface Heard {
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
function playToEnd(address: string): Promise<number> {
  return new Promise((resolve, reject) => {
    let started = 0;
    play(address, {
      onStarted: () => (started = performance.now()),
      onEnded: () => resolve(performance.now() - started),
      onError: (error) => reject(new Error(`The recording can't be played: ${String(error)}`)),
    });
  });
}

export const devicePage = { transcribe, playToEnd };
Object.assign(window, { devicePage });
