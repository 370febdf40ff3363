import { appState } from "#/platform/appState";
import { AudioManager } from "#/platform/audioPlayback/phoneAudio";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { Watched } from "../Watched";
import type { AudioMode } from "./types";

/** To take the device's audio back costs an iPhone a moment, so short pauses keep it. */
const IDLE_MS = 5000;

const listeners = new Set<object>();
const speakers = new Set<object>();
const listening = new Watched(false);
const steps = createPromiseQueue();
let idleTimer: ReturnType<typeof setTimeout> | undefined;

/** The category is left as it is when a use ends: a change would interrupt what is still to be heard. */
function begin(users: Set<object>): () => void {
  clearTimeout(idleTimer);
  idleTimer = undefined;
  const user = {};
  users.add(user);
  listening.set(listeners.size > 0);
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
    if (!users.delete(user)) return;
    listening.set(listeners.size > 0);
    letGoSoon();
  };
}

const isUsed = () => listeners.size + speakers.size > 0;

function letGo(): void {
  idleTimer = undefined;
  const letting = steps.add(async () => {
    if (isUsed()) return;
    AudioManager.observeAudioInterruptions(false);
    await AudioManager.setAudioSessionActivity(false);
  });
  letting.catch(() => {
    // Whoever is next takes it all the same.
  });
}

function letGoSoon(): void {
  if (isUsed()) return;
  clearTimeout(idleTimer);
  // A phone's timers stand still while the app is behind, and others' music would wait for them.
  if (appState.current() === "active") idleTimer = setTimeout(letGo, IDLE_MS);
  else letGo();
}
appState.onHidden(() => {
  if (idleTimer !== undefined) letGoSoon();
});

export const audioMode = {
  listen: () => begin(listeners),
  speak: () => begin(speakers),
  listening,
  whenReady: () => steps.add(() => AudioManager.setAudioSessionActivity(true)),
} satisfies AudioMode;
