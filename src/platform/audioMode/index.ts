import { AudioManager } from "#/platform/audioPlayback/phoneAudio";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import type { AudioMode } from "./types";

/** To take the device's audio back costs an iPhone a moment, so short pauses keep it. */
const IDLE_MS = 5000;

const listeners = new Set<object>();
const speakers = new Set<object>();
const steps = createPromiseQueue();
let idleTimer: ReturnType<typeof setTimeout> | undefined;

/** The category is left as it is when a use ends: a change would interrupt what is still to be heard. */
function begin(users: Set<object>): () => void {
  clearTimeout(idleTimer);
  const user = {};
  users.add(user);
  AudioManager.setAudioSessionOptions(
    listeners.size > 0
      ? {
          iosCategory: "playAndRecord",
          iosMode: "spokenAudio",
          iosOptions: ["defaultToSpeaker", "allowBluetoothHFP"],
        }
      : { iosCategory: "playback", iosMode: "spokenAudio" },
  );
  // Other apps' music pauses, and goes on afterwards.
  AudioManager.observeAudioInterruptions("gainTransient");
  return () => {
    if (users.delete(user)) letGoSoon();
  };
}

const isUsed = () => listeners.size + speakers.size > 0;

function letGoSoon(): void {
  if (isUsed()) return;
  clearTimeout(idleTimer);
  idleTimer = setTimeout(() => {
    const letGo = steps.add(async () => {
      if (isUsed()) return;
      AudioManager.observeAudioInterruptions(false);
      await AudioManager.setAudioSessionActivity(false);
    });
    letGo.catch(() => {
      // Whoever is next takes it all the same.
    });
  }, IDLE_MS);
}

export const audioMode = {
  listen: () => begin(listeners),
  speak: () => begin(speakers),
  isListening: () => listeners.size > 0,
  whenReady: () => steps.add(() => AudioManager.setAudioSessionActivity(true)),
} satisfies AudioMode;
