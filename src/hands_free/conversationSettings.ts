import { createSelector } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import { canConverse } from "./start/canConverse";
import { selectIsAllowedToUseLiveTranslate } from "#/live_translate/liveTranslateSection";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { readHandsFreeEnabled } from "#/organization/useOrganizationSettings";
import {
  selectActiveSourceLiveTranslateDialect,
  selectActiveTargetLiveTranslateDialect,
  selectAutoplayHandsFree,
  selectLiveTranslateResponseSpeed,
  selectLiveTranslateSourceLanguage,
  selectTargetGender,
  selectTargetLanguage,
} from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import { readFeatureFlag } from "#/texts/useFeatureFlag";
import type { ConversationSettings } from "./ConversationMeans";
import { describeSide } from "./turns/languageSides";

const selectSides = createSelector(
  [
    selectLiveTranslateSourceLanguage,
    selectActiveSourceLiveTranslateDialect,
    selectTargetLanguage,
    selectActiveTargetLiveTranslateDialect,
  ],
  (driver, driverDialect, responder, responderDialect) =>
    driver &&
    responder && {
      driver: describeSide(driver, driverDialect),
      responder: describeSide(responder, responderDialect),
    },
);

export function readConversationSettings(
  state: RootState = getStore().getState(),
): ConversationSettings {
  const sides = selectSides(state);
  return {
    sides,
    organizationId: selectCurrentOrganization(state)?.id,
    isAvailable:
      canConverse(sides?.driver.language, sides?.responder.language) &&
      selectIsAllowedToUseLiveTranslate(state) &&
      readHandsFreeEnabled(state),
    autoplay: selectAutoplayHandsFree(state),
    responseSpeed: selectLiveTranslateResponseSpeed(state),
    targetGender: selectTargetGender(state) ?? "Neutral",
    checksPhrases: readFeatureFlag(state, {
      appTextKey: "featureFlag_liveTranslateVerifiedPhrase",
    }),
  };
}

export function watchConversationSettings(onChange: () => void): () => void {
  let known = readConversationSettings();
  return getStore().subscribe(() => {
    const next = readConversationSettings();
    const names = Object.keys(next) as (keyof ConversationSettings)[];
    if (names.every((name) => next[name] === known[name])) return;
    known = next;
    onChange();
  });
}
