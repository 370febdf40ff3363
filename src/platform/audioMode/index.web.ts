import { Watched } from "../Watched";
import type { AudioMode } from "./types";

const listeners = new Set<object>();
const speakers = new Set<object>();
const listening = new Watched(false);

/** An iPhone in silent mode mutes a page unless its session type is "playback", which excludes the microphone. */
function apply(): void {
  listening.set(listeners.size > 0);
  const { audioSession } = navigator as { audioSession?: { type: string } };
  if (!audioSession) return;
  audioSession.type = speakers.size > 0 && listeners.size === 0 ? "playback" : "auto";
}

function begin(users: Set<object>): () => void {
  const user = {};
  users.add(user);
  apply();
  return () => {
    if (users.delete(user)) apply();
  };
}

export const audioMode = {
  listen: () => begin(listeners),
  speak: () => begin(speakers),
  listening,
  whenReady: async () => {},
} satisfies AudioMode;
