import { useFocusEffect, useNavigation } from "@react-navigation/native";
import { useCallback, useRef } from "react";
import { StyleSheet, View } from "react-native";
import { TalkPicture } from "#/design/pictures/TalkPicture";
import { useTabBarTransition } from "#/design/tabbar/TabBarTransition";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { openInTab } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import type { Language } from "#/services/records";
import { RecordAndLanguageButtons } from "../buttons/RecordAndLanguageButtons";
import { useMicrophoneGrant } from "../buttons/useMicrophoneGrant";
import { createLiveTranslateCycleId } from "../cycles/cycleIds";
import { notePressedStart } from "../cycles/pressedStart";
import type { HandsFreeRecognizerMode } from "../handsFreeSettings";

interface HandsFreeEntryProps {
  recognizerMode: HandsFreeRecognizerMode;
  driverLanguage: Language;
}

/** The tab in hands-free mode: one button, from which the conversation runs by itself. */
export function HandsFreeEntry({ recognizerMode, driverLanguage }: HandsFreeEntryProps) {
  const navigation = useNavigation<AppNavigation>();
  const { isLowScreen } = useMediaQueries();
  const { hideTabBarBeforeNavigation, showTabBar } = useTabBarTransition();
  const askForMicrophone = useMicrophoneGrant();
  const isStarting = useRef(false);
  useFocusEffect(
    useCallback(() => {
      isStarting.current = false;
    }, []),
  );

  const start = async () => {
    if (isStarting.current) return;
    isStarting.current = true;
    if (!(await askForMicrophone())) {
      isStarting.current = false;
      return;
    }
    await hideTabBarBeforeNavigation();
    const cycleId = createLiveTranslateCycleId();
    notePressedStart(cycleId);
    openInTab(navigation, Tabs.LiveTranslate, Routes.LiveTranslateHandsFreeOutput, {
      autoStartHandsFree: true,
      cycleId,
      doneRoute: Routes.LiveTranslate,
      doneRouteParams: { handsFreeRecognizerMode: recognizerMode, selectedMode: "handsFree" },
      doneTab: Tabs.LiveTranslate,
      inputLanguageCode: driverLanguage.languageCode,
      mode: "handsFree",
      recognizerMode,
      skipMicrophonePermissionRequest: true,
    });
  };
  const press = () =>
    start().catch(() => {
      isStarting.current = false;
      showTabBar();
    });

  return (
    <View style={styles.frame}>
      {isLowScreen ? null : <TalkPicture />}
      <RecordAndLanguageButtons
        showMicrophoneButtons={false}
        showLanguageButtons={false}
        handsFreeControl={{ onPress: () => void press() }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flexGrow: 1, alignItems: "center", justifyContent: "center", gap: 32 },
});
