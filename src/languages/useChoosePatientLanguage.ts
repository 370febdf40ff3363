import { useCallback, useState } from "react";
import {
  selectUserLanguage,
  setActiveTargetLiveTranslateDialect,
  setTargetGender,
} from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { LanguageToChange } from "#/state/sheets";
import {
  openGenderPickerBottomSheet,
  openLanguageDialectPickerBottomSheet,
} from "#/state/uiSection";
import { selectIsAllowedToUseLiveTranslate } from "#/live_translate/liveTranslateSection";
import type { Culture, Language } from "#/services/records";
import { useTargetLocale } from "#/texts/localeSwitches";
import { TargetGender } from "#/texts/TargetGender";
import { getDefaultDialect, hasSpokenDialects } from "./dialects";

/**
 * Makes a language the patient's, after asking for the dialect and the gender where they matter. `chosen` is
 * the one pressed last, until the change is complete or cancelled.
 */
export function useChoosePatientLanguage(
  onChanged: (language: Language, dialect?: Culture) => void,
): { chosen?: Culture; choose: (language: Language) => void } {
  const dispatch = useAppDispatch();
  const userLanguage = useAppSelector(selectUserLanguage);
  const mayUseAll = useAppSelector(selectIsAllowedToUseLiveTranslate);
  const { targetLocale, changeTargetLanguage } = useTargetLocale();
  const [chosen, setChosen] = useState<Culture>();

  const choose = useCallback(
    (language: Language) => {
      if (isChangeUnderWay()) return;
      setChosen(language.languageCode);
      const giveUp = () => setChosen(undefined);
      const complete = (success: boolean, gender?: TargetGender, dialect?: Culture) => {
        setChosen(undefined);
        if (!success) return;
        dispatch(setActiveTargetLiveTranslateDialect(dialect));
        if (gender) dispatch(setTargetGender(gender));
        onChanged(language, dialect);
      };

      const isGenderAsked = language.hasGender || !!userLanguage?.hasGender;
      const defaultDialect = getDefaultDialect(language);
      if (mayUseAll && hasSpokenDialects(language)) {
        const gender = isGenderAsked ? undefined : TargetGender.Neutral;
        dispatch(
          openLanguageDialectPickerBottomSheet({
            language,
            languageToChange: LanguageToChange.Target,
            onLanguageChanged: (success, dialect) => complete(success, gender, dialect),
            onCancel: giveUp,
          }),
        );
      } else if (isGenderAsked) {
        dispatch(
          openGenderPickerBottomSheet({
            languageToChange: LanguageToChange.Target,
            newLanguageCode: language.languageCode,
            onLanguageChanged: (success) => complete(success, undefined, defaultDialect),
            onCancel: giveUp,
          }),
        );
      } else if (language.languageCode === targetLocale) {
        complete(true, undefined, defaultDialect);
      } else {
        changeTargetLanguage(language.languageCode, (success) =>
          complete(success, TargetGender.Neutral, language.dialects[0]?.cultureCode),
        ).catch(giveUp);
      }
    },
    [dispatch, onChanged, targetLocale, userLanguage, mayUseAll, changeTargetLanguage],
  );
  return { chosen, choose };
}

/** One choice at a time: until its sheet or the loading overlay has gone, further taps do nothing. */
function isChangeUnderWay(): boolean {
  const { ui } = getStore().getState();
  return (
    ui.showLoadingOverlay ||
    ui.languageDialectPickerBottomSheet.visible ||
    ui.genderPickerBottomSheet.visible
  );
}
