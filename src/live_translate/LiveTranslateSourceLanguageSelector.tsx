/*
 * Offers the spoken languages that support machine translation and stores the chosen one as the
 * source language of live translation. A language without spoken dialects is stored at once. For
 * one with dialects, the choice waits while a bottom sheet asks for the dialect, and both are
 * stored together when the sheet reports a change. After storing, the user is taken to the live
 * translation screen.
 */
import { type RouteProp, useNavigation, useRoute } from "@react-navigation/native";
import { useCallback, useMemo, useState } from "react";
import { addRecentTargetLanguage } from "#/discovery/personalizationSection";
import { hasSpokenDialects } from "#/languages/dialects";
import { LanguageSelector } from "#/languages/LanguageSelector";
import { renderOfflineLanguageBadge } from "#/languages/OfflineLanguageBadge";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import type { Culture, Language } from "#/services/records";
import {
  selectLiveTranslateSourceLanguage,
  selectTargetGender,
  setActiveSourceLiveTranslateDialect,
  setLiveTranslateSourceLanguageCode,
} from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { LanguageToChange } from "#/state/sheets";
import { openLanguageDialectPickerBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { selectSpokenLanguages } from "#/texts/languagesSection";

/** Picks the language that the staff speaks in live translation, whatever language the app is in. */
export function LiveTranslateSourceLanguageSelector() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const { params } = useRoute<RouteProp<RouteParams, "LiveTranslateSourceLanguageSelector">>();
  const title = useAppText("translateFrom");
  const current = useAppSelector(selectLiveTranslateSourceLanguage)?.languageCode;
  const targetGender = useAppSelector(selectTargetGender);
  // Source languages share the recent list of the target languages: it is read here, and a
  // completed choice is added to it below.
  const recentLanguages = useAppSelector((state) => state.personalization.recentTargetLanguages);
  const listed = useAppSelector(selectSpokenLanguages);
  // While there is no list yet, this stays undefined rather than becoming an empty list.
  const languages = useMemo(
    () => listed?.filter(({ capabilities }) => capabilities.machineTranslation),
    [listed],
  );
  // The language whose dialect is being picked. It is shown as selected before anything is stored,
  // and a cancel goes back to the stored one.
  const [chosen, setChosen] = useState<Culture>();

  const select = useCallback(
    (language: Language) => {
      const { languageCode } = language;
      // Ends both paths. For a language without dialects it gets no dialect, so `undefined` is
      // dispatched and not the dialect of an earlier language.
      const complete = (isChanged: boolean, dialect?: Culture) => {
        if (!isChanged) return;
        dispatch(setActiveSourceLiveTranslateDialect(dialect));
        dispatch(setLiveTranslateSourceLanguageCode(languageCode));
        dispatch(addRecentTargetLanguage(languageCode));
        // If this screen has lost focus by the time the sheet reports back, the choice is still
        // stored, but the user isn't pulled away from where they are.
        if (navigation.isFocused())
          leaveScreen(navigation, {
            screen: Tabs.LiveTranslate,
            params: { screen: Routes.LiveTranslate },
          });
      };
      if (!hasSpokenDialects(language)) {
        complete(true);
        return;
      }
      setChosen(languageCode);
      dispatch(
        openLanguageDialectPickerBottomSheet({
          language,
          languageToChange: LanguageToChange.LiveTranslateUser,
          onLanguageChanged: complete,
          onCancel: () => setChosen(undefined),
        }),
      );
    },
    [dispatch, navigation],
  );

  return (
    <LanguageSelector
      type="targetLanguage"
      title={title}
      languages={languages}
      recentLanguages={recentLanguages}
      selectedLanguageLocale={chosen ?? current}
      onLanguageSelected={select}
      targetGender={targetGender}
      renderLanguageStatus={params?.labOfflineSupport ? renderOfflineLanguageBadge : undefined}
    />
  );
}
