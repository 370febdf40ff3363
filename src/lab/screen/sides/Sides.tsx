/*
 * Shows a microphone for each language above the two language selectors, and turns presses into
 * calls on the desk or into navigation. What is visible and enabled follows from the watched
 * states of the lab and the desk, together with the surroundings. While the language of a text has
 * to be chosen, the microphones give way, and a press on a selector answers that question instead
 * of opening a language list.
 */
import { useNavigation } from "@react-navigation/native";
import { useState } from "react";
import { View } from "react-native";
import { watchDoublePresses } from "#/design/buttons/doublePress";
import type { SideIndex } from "#/offline/contract/labSettings";
import { keyboard } from "#/platform/keyboard";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useWatched } from "#/platform/Watched";
import { activeSide, isSessionRunning, isTurnOpen } from "../interactionRules";
import type { LabSituation } from "../labSituation";
import { LabLanguageSelectors } from "./LabLanguageSelectors";
import { LanguageMicrophones } from "./LanguageMicrophones";

/** The two languages, with their microphone buttons. */
export function Sides({ desk, isAllowed, surroundings, models }: LabSituation) {
  const navigation = useNavigation<AppNavigation>();
  const { languagePair, speechInput, executionMode } = surroundings;
  const { state } = desk.lab;
  const isActive = useWatched(state, ({ active }) => active);
  const isRunning = useWatched(state, isSessionRunning);
  const isOpen = useWatched(state, isTurnOpen);
  // Can be undefined. An open turn without a speaking side is passed on below as a hands-free
  // turn.
  const speaking = useWatched(state, activeSide);
  const isChoosing = useWatched(state, (now) => now.textLanguageSelectionRequired);
  const isReady = useWatched(desk.state, (choices) => choices.isReady);
  const selectedSide = useWatched(desk.state, (choices) => choices.selectedSide);

  // React calls the function once, as the initialiser, so one detector lasts for all renders. A
  // new one per render would know nothing of the press before.
  const [isDoublePress] = useState(watchDoublePresses);
  const speak = (side: SideIndex) => {
    if (isDoublePress(side)) return;
    keyboard.dismiss();
    void desk.pressMicrophone(side);
  };
  const pickLanguage = (side: SideIndex) => {
    // This has to come first: choosing a side neither stops the desk nor leaves the screen.
    if (isChoosing) return desk.chooseSide(side);
    keyboard.dismiss();
    void desk.stop();
    const selector =
      side === 0 ? Routes.LiveTranslateSourceLanguageSelector : Routes.TargetLanguageSelector;
    navigation.navigate(selector, { labOfflineSupport: executionMode === "offline" });
  };

  return (
    <View>
      {/* Hidden while the user has to choose the text's language. */}
      {isChoosing ? null : (
        <LanguageMicrophones
          languagePair={languagePair}
          activeSide={speaking}
          speechInputEnabled={speechInput}
          handsFreeTurnActive={isOpen && speaking === undefined}
          disabled={!isAllowed || !isReady || !models.areReady || isActive}
          onPress={speak}
        />
      )}
      <LabLanguageSelectors
        languagePair={languagePair}
        selectionRequired={isChoosing}
        selectedSide={selectedSide}
        disabled={isRunning}
        onPress={pickLanguage}
      />
    </View>
  );
}
