import { AudioManager } from "#/platform/audioPlayback/phoneAudio";
import type { AudioMode } from "./types";

const listeners = new Set<object>();

/** Left as it is when a use ends: a change would interrupt what is still to be heard. */
function apply(): void {
  AudioManager.setAudioSessionOptions(
    listeners.size > 0
      ? {
          iosCategory: "playAndRecord",
          iosMode: "spokenAudio",
          iosOptions: ["defaultToSpeaker", "allowBluetoothHFP"],
        }
      : { iosCategory: "playback", iosMode: "spokenAudio" },
  );
}

export const audioMode = {
  listen: () => {
    const listener = {};
    listeners.add(listener);
    apply();
    return () => listeners.delete(listener);
  },
  speak: () => {
    apply();
    return () => {};
  },
  isListening: () => listeners.size > 0,
} satisfies AudioMode;
