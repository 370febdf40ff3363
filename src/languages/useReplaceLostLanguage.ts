import { useIsFocused, useNavigation } from "@react-navigation/native";
import { useEffect } from "react";
import type { RootState } from "#/state/RootState";
import { openInTab } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import {
  selectTargetLanguage,
  selectTargetLocale,
  selectUserLocale,
} from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { askForLanguages } from "#/texts/contentRequests";
import { selectLanguages } from "#/texts/languagesSection";
import { storeLanguages } from "#/texts/storeContent";

const isLost = (state: RootState): boolean =>
  !!selectTargetLocale(state) &&
  !!selectLanguages(state)[selectUserLocale(state) ?? ""]?.length &&
  !selectTargetLanguage(state);

/** Fetches the languages first: the stored list may be from before the sign-in, when it can be shorter. */
async function isLostForGood(): Promise<boolean> {
  const answer = await askForLanguages(selectUserLocale(getStore().getState()) ?? "");
  if (!answer.ok) return false;
  storeLanguages(answer.value);
  return isLost(getStore().getState());
}

/** Opens the picker if the backend no longer has the patient's language: every list would be empty. */
export function useReplaceLostLanguage(): void {
  const navigation = useNavigation<AppNavigation>();
  const isFocused = useIsFocused();
  const mayBeLost = useAppSelector(isLost);
  useEffect(() => {
    if (!mayBeLost || !isFocused) return;
    let isWanted = true;
    void isLostForGood().then((isGone) => {
      if (isGone && isWanted) openInTab(navigation, Tabs.TabHome, Routes.TargetLanguageSelector);
    });
    return () => {
      isWanted = false;
    };
  }, [mayBeLost, isFocused, navigation]);
}
