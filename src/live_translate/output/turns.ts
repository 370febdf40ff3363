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

const LONGEST_HEAD_START_MS = 50;

/**
 * Asks for the translation of the stored text, and then calls `show` for the screen that waits for it. Drawing
 * that blocks the thread, so the question has to be on its way before.
 */
export function translateAhead(
  params: LiveTranslateRouteParams & { cycleId: number },
  show: () => void,
): void {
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
  let isShown = false;
  const showOnce = () => {
    if (!isShown) show();
    isShown = true;
  };
  // Without a network nothing gets away, nor where no machine translates.
  setTimeout(showOnce, LONGEST_HEAD_START_MS);
  const means = createTurnTranslationMeans(params, () => setTimeout(showOnce));
  const translation = new TurnTranslation(means);
  ahead = { cycleId, translation };
  void translation.follow(describeTurn(conversation, findInputLanguage(pair, inputLanguageCode)));
}

export function takeTranslation(params: LiveTranslateRouteParams): TurnTranslation {
  const begun = ahead?.cycleId === params.cycleId ? ahead?.translation : undefined;
  ahead = undefined;
  return begun ?? new TurnTranslation(createTurnTranslationMeans(params));
}
