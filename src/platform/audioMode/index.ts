import { appState } from "#/platform/appState";
import { AudioManager } from "#/platform/audioPlayback/phoneAudio";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { Watched } from "../Watched";
import type { AudioMode } from "./types";

/** Activating the audio session takes an iPhone a moment, so it stays active during short pauses. */
const IDLE_MS = 5000;

const listeners = new Set<object>();
const speakers = new Set<object>();
const listening = new Watched(false);
const steps = createPromiseQueue();
let idleTimer: ReturnType<typeof setTimeout> | undefined;

/** Leaves the session's category alone when a use ends: changing it would cut off sound that is still playing. */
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
  // Pauses other apps' music, which resumes afterwards.
  AudioManager.observeAudioInterruptions("gainTransient");
  return () => {
    if (!users.delete(user)) return;
    listening.set(listeners.size > 0);
    deactivateSoon();
  };
}

const isUsed = () => listeners.size + speakers.size > 0;

function deactivate(): void {
  idleTimer = undefined;
  const deactivation = steps.add(async () => {
    if (isUsed()) return;
    AudioManager.observeAudioInterruptions(false);
    await AudioManager.setAudioSessionActivity(false);
  });
  deactivation.catch(() => {
    // Not fatal: the next use activates the session again.
  });
}

function deactivateSoon(): void {
  if (isUsed()) return;
  clearTimeout(idleTimer);
  // Timers don't run while the app is in the background, so other apps' music would stay paused.
  if (appState.current() === "active") idleTimer = setTimeout(deactivate, IDLE_MS);
  else deactivate();
}
appState.onHidden(() => {
  if (idleTimer !== undefined) deactivateSoon();
});

export const audioMode = {
  listen: () => begin(listeners),
  speak: () => begin(speakers),
  listening,
  whenReady: () => steps.add(() => AudioManager.setAudioSessionActivity(true)),
} satisfies AudioMode;
