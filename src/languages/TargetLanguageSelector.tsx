import { type RouteProp, useFocusEffect, useNavigation, useRoute } from "@react-navigation/native";
import { useCallback, useMemo, useState } from "react";
import {
  selectTargetGender,
  selectUserLanguage,
  setActiveTargetLiveTranslateDialect,
  setTargetGender,
} from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import {
  LanguageToChange,
  openGenderPickerBottomSheet,
  openLanguageDialectPickerBottomSheet,
  selectCloseTargetLanguageOnDetectLanguageSelection,
  setCloseTargetLanguageOnDetectLanguageSelection,
} from "#/state/uiSection";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import {
  selectIsAllowedToUseLiveTranslate,
  selectShowLiveTranslateTab,
} from "#/live_translate/liveTranslateSection";
import { renderOfflineLanguageBadge } from "./OfflineLanguageBadge";
import { openInTab, returnTo } from "#/routes/openInTab";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import type { Language } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { DEFAULT_LOCALE, useAppText } from "#/texts/appText";
import { selectLanguages } from "#/texts/languagesSection";
import { useTargetLocale } from "#/texts/localeSwitches";
import { TargetGender } from "#/texts/TargetGender";
import { getDefaultDialect, hasSpokenDialects } from "./dialects";
import { LanguageSelector } from "./LanguageSelector";

/** Picks the patient's language, into which phrases are translated and spoken. */
export function TargetLanguageSelector() {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const { params } = useRoute<RouteProp<RouteParams, "TargetLanguageSelector">>();
  const title = useAppText("translateTo");
  const userLanguage = useAppSelector(selectUserLanguage);
  const { targetLocale, changeTargetLanguage } = useTargetLocale();
  const targetGender = useAppSelector(selectTargetGender);
  const mayUseAll = useAppSelector(selectIsAllowedToUseLiveTranslate);
  const recentLanguages = useAppSelector((state) => state.personalization.recentTargetLanguages);
  const { languages, ltLanguages } = usePatientLanguages();
  // The row tapped last, until the change is through or given up.
  const [picked, setPicked] = useState<string>();

  const shouldClose = useAppSelector(selectCloseTargetLanguageOnDetectLanguageSelection);
  useFocusEffect(
    useCallback(() => {
      if (!shouldClose) return;
      dispatch(setCloseTargetLanguageOnDetectLanguageSelection(false));
      leavePicker(navigation);
    }, [dispatch, navigation, shouldClose]),
  );

  const select = useCallback(
    (language: Language) => {
      if (isChangeUnderWay()) return;
      setPicked(language.languageCode);
      const showCurrent = () => setPicked(undefined);
      const complete = (success: boolean, gender?: TargetGender, dialect?: string) => {
        showCurrent();
        if (!success) return;
        dispatch(setActiveTargetLiveTranslateDialect(dialect));
        if (gender) dispatch(setTargetGender(gender));
        amplitudeLogger.logChangedTargetLanguage(language.languageCode, dialect);
        // Whoever left while the language was loading stays where they went.
        if (navigation.isFocused()) leavePicker(navigation);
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
            onCancel: showCurrent,
          }),
        );
      } else if (isGenderAsked) {
        dispatch(
          openGenderPickerBottomSheet({
            languageToChange: LanguageToChange.Target,
            newLanguageCode: language.languageCode,
            onLanguageChanged: (success) => complete(success, undefined, defaultDialect),
            onCancel: showCurrent,
          }),
        );
      } else if (language.languageCode === targetLocale) {
        complete(true, undefined, defaultDialect);
      } else {
        changeTargetLanguage(language.languageCode, (success) =>
          complete(success, TargetGender.Neutral, language.dialects[0]?.cultureCode),
        ).catch(showCurrent);
      }
    },
    [dispatch, navigation, targetLocale, userLanguage, mayUseAll, changeTargetLanguage],
  );

  return (
    <AppKeyboardAvoidingView>
      <LanguageSelector
        type="targetLanguage"
        title={title}
        languages={languages}
        ltLanguages={ltLanguages}
        recentLanguages={recentLanguages}
        selectedLanguageLocale={picked ?? targetLocale}
        onLanguageSelected={select}
        targetGender={targetGender}
        showDetectLanguage
        newLanguageIdToHighlight={params?.newLanguageId}
        renderLanguageStatus={params?.labOfflineSupport ? renderOfflineLanguageBadge : undefined}
      />
    </AppKeyboardAvoidingView>
  );
}

/** The picker is also the library's first screen, while no language is chosen, or was opened by its address. */
function leavePicker(navigation: AppNavigation): void {
  if (navigation.getState().index > 0) navigation.goBack();
  else if (navigation.getParent()) returnTo(navigation, Routes.Dashboard);
  else openInTab(navigation, Tabs.TabHome, Routes.Dashboard);
}

/** One pick at a time: until its sheet or the loading overlay has gone, further taps do nothing. */
function isChangeUnderWay(): boolean {
  const { ui } = getStore().getState();
  return (
    ui.showLoadingOverlay ||
    ui.languageDialectPickerBottomSheet.visible ||
    ui.genderPickerBottomSheet.visible
  );
}

/** The languages to choose from, and those that only live translation would add. */
function usePatientLanguages() {
  const listed = useAppSelector((state) => {
    const lists = selectLanguages(state);
    return lists[selectUserLanguage(state)?.languageCode ?? ""] ?? lists[DEFAULT_LOCALE];
  });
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
