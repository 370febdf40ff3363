import { showDialog } from "#/platform/dialog";
import { getStore } from "#/state/storeHandle";
import type { AppTextKey } from "#/texts/AppTextKey";
import { getAppText } from "#/texts/appText";

/** Tells in a dialog why something looks different from the rest. */
const explain = (title: AppTextKey, message: AppTextKey) => () => {
  const { entities, settings } = getStore().getState();
  const text = (key: AppTextKey) => getAppText(entities.appTexts, settings.userLocale, key);
  showDialog({ title: text(title), message: text(message), cancelable: true });
};

export const explainNotVerified = explain(
  "phrase_notVerifiedTitle",
  "phrase_notVerifiedDescription",
);
export const explainLowAccuracy = explain(
  "liveTranslate_lowAccuracyTitle",
  "liveTranslate_lowAccuracyDescription",
);
export const explainMissingTranslation = explain(
  "phrase_disabledPhraseWarningTitle",
  "phrase_disabledPhraseWarningDescription",
);
