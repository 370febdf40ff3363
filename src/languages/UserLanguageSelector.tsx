import { useNavigation } from "@react-navigation/native";
import { useCallback, useMemo, useState } from "react";
import {
  selectTargetLanguage,
  setActiveSourceLiveTranslateDialect,
  setTargetGender,
} from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { LanguageToChange } from "#/state/sheets";
import {
  openGenderPickerBottomSheet,
  openLanguageDialectPickerBottomSheet,
} from "#/state/uiSection";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import type { Language } from "#/services/records";
import { useAppText } from "#/texts/appText";
import { selectLanguages } from "#/texts/languagesSection";
import { useUserLocale } from "#/texts/localeSwitches";
import { TargetGender } from "#/texts/TargetGender";
import { hasSpokenDialects } from "./dialects";
import { LanguageSelector } from "./LanguageSelector";

/** Picks the user's language, which is also the app's. */
export function UserLanguageSelector() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const title = useAppText("appLanguage");
  const { userLocale, userLanguage, changeUserLanguage } = useUserLocale();
  const patientLanguage = useAppSelector(selectTargetLanguage);
  const recentLanguages = useAppSelector((state) => state.personalization.recentUserLanguages);
  const listed = useAppSelector(
    (state) => selectLanguages(state)[userLanguage?.languageCode ?? ""],
  );
  const languages = useMemo(() => listed?.filter(({ localized }) => localized), [listed]);
  // The row tapped last, until the change is complete or cancelled.
  const [picked, setPicked] = useState<string>();

  const select = useCallback(
    (language: Language) => {
      const { languageCode } = language;
      // Not when another row has been tapped since.
      const showCurrent = () => setPicked((code) => (code === languageCode ? undefined : code));
      const complete = (success: boolean, gender?: TargetGender, dialect?: string) => {
        showCurrent();
        if (!success) return;
        dispatch(setActiveSourceLiveTranslateDialect(dialect));
        if (gender) dispatch(setTargetGender(gender));
        // The user may have left while the language was loading.
        if (navigation.isFocused()) leaveScreen(navigation);
      };

      setPicked(languageCode);
      if (!patientLanguage) {
        void changeUserLanguage(languageCode, (success) => complete(success));
      } else if (hasSpokenDialects(language)) {
        dispatch(
          openLanguageDialectPickerBottomSheet({
            language,
            languageToChange: LanguageToChange.User,
            onLanguageChanged: (success, dialect) => complete(success, undefined, dialect),
            onCancel: showCurrent,
          }),
        );
      } else if (language.hasGender && !userLanguage?.hasGender && !patientLanguage.hasGender) {
        dispatch(
          openGenderPickerBottomSheet({
            languageToChange: LanguageToChange.User,
            newLanguageCode: languageCode,
            onLanguageChanged: (success) => complete(success),
            onCancel: showCurrent,
          }),
        );
      } else {
        const gender = patientLanguage.hasGender ? undefined : TargetGender.Neutral;
        void changeUserLanguage(languageCode, (success) =>
          complete(success, gender, language.dialects[0]?.cultureCode),
        );
      }
    },
    [dispatch, navigation, userLanguage, patientLanguage, changeUserLanguage],
  );

  return (
    <LanguageSelector
      type="appLanguage"
      title={title}
      languages={languages}
      recentLanguages={recentLanguages}
      selectedLanguageLocale={picked ?? userLocale}
      onLanguageSelected={select}
    />
  );
}
