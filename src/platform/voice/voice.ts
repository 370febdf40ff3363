/** The right to be heard, which lasts until somebody else takes it. Whatever sounds needs one. */
export interface VoiceTurn {
  /** Aborted when the turn is over. */
  readonly signal: AbortSignal;
  /** Falls silent. */
  end(): void;
}

export interface Voice {
  /** Ends whoever speaks. */
  take(): VoiceTurn;
  /** For whoever wants to listen. */
  silence(): void;
  /** Milliseconds until a microphone no longer hears the phone itself; Infinity while it speaks. */
  getEcho(): number;
}

/** The device's own delay on the way out and on the way in, and the room's echo. */
const ECHO_MS = 250;

/** Two voices at once are understood by nobody. */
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

/** Of this device. */
export const voice = createVoice();
