/** "driver" is the member of staff, "responder" the patient. */
export const LiveTranslateRole = { Driver: "driver", Responder: "responder" } as const;
export type LiveTranslateRole = (typeof LiveTranslateRole)[keyof typeof LiveTranslateRole];
export const DEFAULT_LIVE_TRANSLATE_ROLE = LiveTranslateRole.Driver;
