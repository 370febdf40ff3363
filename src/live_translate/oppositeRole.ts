import { LiveTranslateRole } from "#/state/LiveTranslateRole";

export const getOppositeLiveTranslateRole = (role?: LiveTranslateRole): LiveTranslateRole =>
  role === LiveTranslateRole.Driver ? LiveTranslateRole.Responder : LiveTranslateRole.Driver;
