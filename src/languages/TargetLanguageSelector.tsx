import { type RouteProp, useFocusEffect, useNavigation, useRoute } from "@react-navigation/native";
import { useCallback, useMemo } from "react";
import { selectTargetGender, selectTargetLocale } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import {
  selectCloseTargetLanguageOnDetectLanguageSelection,
  setCloseTargetLanguageOnDetectLanguageSelection,
} from "#/state/uiSection";
import {
  selectIsAllowedToUseLiveTranslate,
  selectShowLiveTranslateTab,
} from "#/live_translate/liveTranslateSection";
import { renderOfflineLanguageBadge } from "./OfflineLanguageBadge";
import { openInTab, returnTo } from "#/routes/openInTab";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";
import { selectSpokenLanguages } from "#/texts/languagesSection";
import { LanguageSelector } from "./LanguageSelector";
import { useChoosePatientLanguage } from "./useChoosePatientLanguage";

/** Picks the patient's language, into which phrases are translated and spoken. */
export function TargetLanguageSelector() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const { params } = useRoute<RouteProp<RouteParams, "TargetLanguageSelector">>();
  const title = useAppText("translateTo");
  const targetLocale = useAppSelector(selectTargetLocale);
  const targetGender = useAppSelector(selectTargetGender);
  const recentLanguages = useAppSelector((state) => state.personalization.recentTargetLanguages);
  const { languages, ltLanguages } = usePatientLanguages();

  const shouldClose = useAppSelector(selectCloseTargetLanguageOnDetectLanguageSelection);
  useFocusEffect(
    useCallback(() => {
      if (!shouldClose) return;
      dispatch(setCloseTargetLanguageOnDetectLanguageSelection(false));
      leavePicker(navigation);
    }, [dispatch, navigation, shouldClose]),
  );

  const { chosen, choose } = useChoosePatientLanguage(
    useCallback(
      ({ languageCode }, dialect) => {
        amplitudeLogger.logChangedTargetLanguage(languageCode, dialect);
        // The user may have left while the language was loading.
        if (navigation.isFocused()) leavePicker(navigation);
      },
      [navigation],
    ),
  );

  return (
    <LanguageSelector
      type="targetLanguage"
      title={title}
      languages={languages}
      ltLanguages={ltLanguages}
      recentLanguages={recentLanguages}
      selectedLanguageLocale={chosen ?? targetLocale}
      onLanguageSelected={choose}
      targetGender={targetGender}
      showDetectLanguage
      newLanguageIdToHighlight={params?.newLanguageId}
      renderLanguageStatus={params?.labOfflineSupport ? renderOfflineLanguageBadge : undefined}
    />
  );
}

/** The picker is also the library's first screen, while no language is chosen, or was opened by its address. */
function leavePicker(navigation: AppNavigation): void {
  if (navigation.getState().index > 0) navigation.goBack();
  else if (navigation.getParent()) returnTo(navigation, Routes.Dashboard);
  else openInTab(navigation, Tabs.TabHome, Routes.Dashboard);
}

/** The languages to choose from, and those that only live translation would add. */
function usePatientLanguages() {
  const listed = useAppSelector(selectSpokenLanguages);
  const mayUseAll = useAppSelector(selectIsAllowedToUseLiveTranslate);
  const isLiveTranslateOffered = useAppSelector(selectShowLiveTranslateTab);
  return useMemo(
    () => ({
      languages: mayUseAll
        ? listed
        : listed?.filter(({ capabilities }) => capabilities.verifiedPhrases),
      ltLanguages:
        isLiveTranslateOffered && !mayUseAll
          ? listed?.filter(
              ({ capabilities }) =>
                capabilities.machineTranslation && !capabilities.verifiedPhrases,
            )
          : undefined,
    }),
    [listed, mayUseAll, isLiveTranslateOffered],
  );
}
