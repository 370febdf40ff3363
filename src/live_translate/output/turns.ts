import type { LiveTranslateRouteParams } from "#/routes/params";
import type { Culture, Language } from "#/services/records";
import {
  selectLiveTranslateSourceLanguage,
  selectTargetGender,
  selectTargetLanguage,
  selectUserLanguage,
} from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import type { TargetGender } from "#/texts/TargetGender";
import { selectReplyTextToLiveTranslate, selectTextToLiveTranslate } from "../liveTranslateSection";
import { findInputLanguage } from "./inputLanguage";
import { type Turn, TurnTranslation } from "./TurnTranslation";
import { createTurnTranslationMeans } from "./turnTranslationMeans";

interface Conversation {
  text: string;
  driver?: Language;
  responder?: Language;
  gender?: TargetGender;
}

/** Nothing where there is no text, or only one language. */
export function describeTurn(
  { text, driver, responder, gender }: Conversation,
  input: Culture | undefined,
): Turn | undefined {
  const isFromDriver = input === driver?.languageCode;
  const [source, target] = isFromDriver ? [driver, responder] : [responder, driver];
  const spoken = text.trim();
  if (!spoken || !source || !target || source.languageCode === target.languageCode)
    return undefined;
  return { text: spoken, source, target, gender, isFromDriver };
}

let ahead: { cycleId: number; translation: TurnTranslation } | undefined;

/** Asks for the translation of the stored text while the screen that will show it is still being drawn. */
export function translateAhead(params: LiveTranslateRouteParams & { cycleId: number }): void {
  const state = getStore().getState();
  const { isGlobal = false, inputLanguageCode, cycleId } = params;
  const driver = (isGlobal ? selectUserLanguage : selectLiveTranslateSourceLanguage)(state);
  const responder = selectTargetLanguage(state);
  const conversation = {
    text: (isGlobal ? selectReplyTextToLiveTranslate : selectTextToLiveTranslate)(state),
    driver,
    responder,
    gender: selectTargetGender(state),
  };
  const pair = { driver: driver?.languageCode, responder: responder?.languageCode };
  const translation = new TurnTranslation(createTurnTranslationMeans(params));
  ahead = { cycleId, translation };
  void translation.follow(describeTurn(conversation, findInputLanguage(pair, inputLanguageCode)));
}

export function takeTranslation(params: LiveTranslateRouteParams): TurnTranslation {
  const begun = ahead?.cycleId === params.cycleId ? ahead?.translation : undefined;
  ahead = undefined;
  return begun ?? new TurnTranslation(createTurnTranslationMeans(params));
}
