import { useFocusEffect, useNavigation } from "@react-navigation/native";
import MicVocal from "lucide-react-native/icons/mic-vocal";
import { useCallback, useRef } from "react";
import { useTabBarTransition } from "#/design/tabbar/TabBarTransition";
import { openInTab } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { HandsFreeButton } from "../controls/HandsFreeButton";
import { useMicrophoneGrant } from "#/live_translate/buttons/useMicrophoneGrant";
import { notePressedStart } from "./pressedStart";
import type { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import { handsFreeButtonColors } from "#/live_translate/look/liveTranslateStyles";
import { HandsFreeFoot, useHandsFreeButtonSize } from "../controls/HandsFreeFoot";
import { newConversation } from "./newConversation";

interface HandsFreeStartProps {
  recognizerMode: HandsFreeRecognizerMode;
}

/** The buttons of the tab in hands-free mode. The round one opens and starts a conversation. */
export function HandsFreeStart({ recognizerMode }: HandsFreeStartProps) {
  const navigation = useNavigation<AppNavigation>();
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
    const conversation = newConversation(recognizerMode);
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
    />
  );
}
