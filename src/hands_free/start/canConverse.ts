import type { Language } from "#/services/records";

/** Whether both can be understood and translated, so that a conversation can run by itself. */
export const canConverse = (driver?: Language, responder?: Language): boolean =>
  [driver, responder].every(
    (language) => language?.capabilities.transcription && language.capabilities.machineTranslation,
  );
