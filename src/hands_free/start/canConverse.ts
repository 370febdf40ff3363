import type { Language } from "#/services/records";

/**
 * Whether both languages have the speech recognition and machine translation that a hands-free conversation needs.
 */
export const canConverse = (driver?: Language, responder?: Language): boolean =>
  [driver, responder].every(
    (language) => language?.capabilities.transcription && language.capabilities.machineTranslation,
  );
