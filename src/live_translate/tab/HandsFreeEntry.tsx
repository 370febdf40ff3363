import { useFocusEffect, useNavigation } from "@react-navigation/native";
import MicVocal from "lucide-react-native/icons/mic-vocal";
import { useCallback, useRef } from "react";
import { StyleSheet, View } from "react-native";
import { useTabBarTransition } from "#/design/tabbar/TabBarTransition";
import { openInTab } from "#/routes/openInTab";
import type { AppNavigation, HandsFreeRouteParams } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { HandsFreeButton } from "../buttons/HandsFreeButton";
import { useMicrophoneGrant } from "../buttons/useMicrophoneGrant";
import { createLiveTranslateCycleId } from "../cycles/cycleIds";
import { openLanguagePicker } from "../cycles/languagePickers";
import { notePressedStart } from "../cycles/pressedStart";
import type { HandsFreeRecognizerMode } from "../handsFreeSettings";
import { handsFreeButtonColors } from "../look/liveTranslateStyles";
import { HandsFreeFoot, useHandsFreeButtonSize } from "../modes/HandsFreeFoot";
import { HandsFreeBoxes } from "../modes/HandsFreeBoxes";
import { TalkInvitation } from "../modes/TalkInvitation";
import { typeInConversation } from "../modes/typeInConversation";

interface HandsFreeEntryProps {
  recognizerMode: HandsFreeRecognizerMode;
}

/** The tab in hands-free mode: one button, from which the conversation runs by itself. */
export function HandsFreeEntry({ recognizerMode }: HandsFreeEntryProps) {
  const navigation = useNavigation<AppNavigation>();
  const { hideTabBarBeforeNavigation, showTabBar } = useTabBarTransition();
  const askForMicrophone = useMicrophoneGrant();
  const isStarting = useRef(false);
  useFocusEffect(
    useCallback(() => {
      isStarting.current = false;
    }, []),
  );

  const describe = (): HandsFreeRouteParams => ({
    cycleId: createLiveTranslateCycleId(),
    doneRoute: Routes.LiveTranslate,
    doneRouteParams: { handsFreeRecognizerMode: recognizerMode, selectedMode: "handsFree" },
    doneTab: Tabs.LiveTranslate,
    recognizerMode,
  });
  const start = async () => {
    if (isStarting.current) return;
    isStarting.current = true;
    if (!(await askForMicrophone())) {
      isStarting.current = false;
      return;
    }
    await hideTabBarBeforeNavigation();
    const conversation = describe();
    notePressedStart(conversation.cycleId);
    openInTab(navigation, Tabs.LiveTranslate, Routes.LiveTranslateHandsFreeOutput, {
      ...conversation,
      autoStartHandsFree: true,
    });
  };
  const press = () =>
    start().catch(() => {
      isStarting.current = false;
      showTabBar();
    });

  return (
    <View style={styles.frame}>
      <TalkInvitation />
      <HandsFreeFoot
        button={
          <HandsFreeButton
            buttonSize={useHandsFreeButtonSize()}
            control={{
              accessibilityLabel: useAppText("handsFree_start"),
              buttonColors: handsFreeButtonColors,
              icon: MicVocal,
              onPress: () => void press(),
            }}
          />
        }
      >
        <HandsFreeBoxes
          onType={(side) => typeInConversation(navigation, side, describe())}
          onPickLanguage={(role) => openLanguagePicker(navigation, role)}
        />
      </HandsFreeFoot>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flexGrow: 1 },
});
