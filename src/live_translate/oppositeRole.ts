import { LiveTranslateRole } from "#/state/sheets";

export const getOppositeLiveTranslateRole = (role?: LiveTranslateRole): LiveTranslateRole =>
  role === LiveTranslateRole.Driver ? LiveTranslateRole.Responder : LiveTranslateRole.Driver;
