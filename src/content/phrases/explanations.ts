/*
 * Makes press handlers that each open a cancelable dialog. The texts are looked up when the
 * handler is called, not when this module loads, so the constants can be created before any text
 * is needed.
 */
import { showDialog } from "#/platform/dialog";
import type { AppTextKey } from "#/texts/AppTextKey";
import { textNow } from "#/texts/eventTexts";

/** Creates a function that opens a dialog with an explanation. */
const explain = (title: AppTextKey, message: AppTextKey) => () =>
  showDialog({ title: textNow(title), message: textNow(message), cancelable: true });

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
