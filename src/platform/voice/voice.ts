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
}

/** Two voices at once are understood by nobody. */
export function createVoice(): Voice {
  let current: VoiceTurn | undefined;
  return {
    take: () => {
      current?.end();
      const turn = new AbortController();
      current = { signal: turn.signal, end: () => turn.abort() };
      return current;
    },
    silence: () => current?.end(),
  };
}

/** Of this device. */
export const voice = createVoice();
