/** Permission to play sound, which lasts until another voice takes over. Every sound needs one. */
export interface VoiceTurn {
  /** Aborted when the turn is over. */
  readonly signal: AbortSignal;
  /** Stops the sound. */
  end(): void;
}

export interface Voice {
  /** Takes the loudspeaker, stopping the current voice. */
  take(): VoiceTurn;
  /** Stops the current voice. */
  silence(): void;
  /** Milliseconds until a microphone no longer picks up the phone's own sound; Infinity while it plays. */
  getEcho(): number;
}

/** The device's delays in playing and recording, and the room's echo. */
const ECHO_MS = 250;

/** Lets only one voice play at a time, since two at once can't be understood. */
export function createVoice(): Voice {
  let current: VoiceTurn | undefined;
  let endedAt = -Infinity;
  return {
    take: () => {
      current?.end();
      const turn = new AbortController();
      turn.signal.addEventListener("abort", () => (endedAt = Date.now()));
      current = { signal: turn.signal, end: () => turn.abort() };
      return current;
    },
    silence: () => current?.end(),
    getEcho: () =>
      current && !current.signal.aborted ? Infinity : Math.max(0, endedAt + ECHO_MS - Date.now()),
  };
}

/** Shared by the whole app. */
export const voice = createVoice();
