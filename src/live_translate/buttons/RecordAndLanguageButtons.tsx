import { useFocusEffect, useNavigation, useRoute } from "@react-navigation/native";
import Mic from "lucide-react-native/icons/mic";
import MicOff from "lucide-react-native/icons/mic-off";
import MicVocal from "lucide-react-native/icons/mic-vocal";
import { useCallback, useRef } from "react";
import { StyleSheet, View } from "react-native";
import { LanguageButton } from "#/design/buttons/LanguageButton";
import { RoundButton } from "#/design/buttons/RoundButton";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useOrganizationSettings } from "#/organization/useOrganizationSettings";
import { voice } from "#/platform/voice/voice";
import { openInTab } from "#/routes/openInTab";
import type { AppNavigation, LiveTranslateRouteParams } from "#/routes/params";
import { GlobalRoutes, Routes, Tabs } from "#/routes/routes";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { createLiveTranslateCycleId } from "../cycles/cycleIds";
import { openLanguagePicker } from "../cycles/languagePickers";
import { handsFreeButtonColors, liveTranslateStyles } from "../look/liveTranslateStyles";
import { neutralButtonColors, sideButtonColors } from "../look/sideButtonColors";
import { selectTurn } from "../liveTranslateSection";
import { openTurn } from "../turns/openTurn";
import { HANDS_FREE_BUTTON_SIZE, HandsFreeButton, type HandsFreeControl } from "./HandsFreeButton";
import { canConverse } from "./canConverse";
import { useMicrophoneGrant } from "./useMicrophoneGrant";
import { type Side, useSides } from "./useSides";

const outputRoutes: readonly string[] = [
  GlobalRoutes.LiveTranslateOutput,
  Routes.LiveTranslateOutput,
  Routes.LiveTranslateHandsFreeOutput,
];

interface RecordAndLanguageButtonsProps {
  /** Silences the screen before anybody speaks. */
  onBeforeMicPress?: () => unknown;
  handsFreeControl?: HandsFreeControl;
  handsFreeButtonSize?: number;
  showMicrophoneButtons?: boolean;
  showLanguageButtons?: boolean;
  showHandsFreeButton?: boolean;
}

/** Under the language boxes: whoever speaks next presses the microphone of their side. */
export function RecordAndLanguageButtons({
  onBeforeMicPress,
  handsFreeControl,
  handsFreeButtonSize,
  showMicrophoneButtons = true,
  showLanguageButtons = true,
  showHandsFreeButton = true,
}: RecordAndLanguageButtonsProps) {
  const navigation = useNavigation<AppNavigation>();
  const route = useRoute();
  const current = outputRoutes.includes(route.name)
    ? ((route.params ?? {}) as LiveTranslateRouteParams)
    : undefined;
  const questionId = useAppSelector((state) => selectTurn(state, current?.cycleId)?.questionId);
  const isReply = questionId !== undefined;
  const sides = useSides(isReply);
  const { isTablet, isLowScreen } = useMediaQueries();
  const { handsFreeEnabled } = useOrganizationSettings();
  const handsFreeTitle = useAppText("handsFree_title");
  const pressOnce = useOnePress(onBeforeMicPress);
  const { driver, responder } = sides;
  const canStartHandsFree = canConverse(driver.language, responder.language);
  const buttonSize = handsFreeButtonSize ?? HANDS_FREE_BUTTON_SIZE * (isTablet ? 1.3 : 1);
  const isBusy = handsFreeControl?.disableMicButtons ?? false;

  const record = ({ role }: Side) =>
    pressOnce(() =>
      openTurn(
        navigation,
        { speaker: role, questionId },
        { ...current, inputMode: "speech", after: current?.cycleId },
      ),
    );
  const startHandsFree = () =>
    pressOnce(() =>
      openInTab(navigation, Tabs.LiveTranslate, Routes.LiveTranslateHandsFreeOutput, {
        cycleId: createLiveTranslateCycleId(),
        autoStartHandsFree: true,
      }),
    );

  const handsFreeButton =
    showHandsFreeButton && handsFreeEnabled && !isReply ? (
      <HandsFreeButton
        buttonSize={buttonSize}
        control={{
          accessibilityLabel: handsFreeTitle,
          disabled: !canStartHandsFree,
          buttonColors: handsFreeButtonColors,
          icon: MicVocal,
          ...handsFreeControl,
          onPress: handsFreeControl ? handsFreeControl.onPress : startHandsFree,
        }}
      />
    ) : null;

  if (!showMicrophoneButtons && !showLanguageButtons) {
    return (
      <View style={[styles.centre, { minHeight: buttonSize }, isReply && styles.overTabs]}>
        {handsFreeButton}
      </View>
    );
  }
  const column = (side: Side) => (
    <View style={[styles.column, isLowScreen && styles.besideEachOther]}>
      {showMicrophoneButtons ? (
        <SideMicrophone side={side} isBusy={isBusy} onRecord={() => record(side)} />
      ) : null}
      {showLanguageButtons ? (
        <View style={styles.language}>
          <LanguageButton
            languageName={side.name}
            disabled={isBusy}
            showOnlyAsText={isReply}
            buttonColors={sideButtonColors[side.role]}
            onPress={() => openLanguagePicker(navigation, side.role)}
          />
        </View>
      ) : null}
    </View>
  );
  return (
    <View style={[styles.row, isReply && !isLowScreen && styles.overTabs]}>
      {column(driver)}
      {handsFreeButton ? (
        <View style={{ width: buttonSize + 20, alignItems: "center" }}>{handsFreeButton}</View>
      ) : null}
      {column(responder)}
    </View>
  );
}

interface SideMicrophoneProps {
  side: Side;
  isBusy: boolean;
  onRecord: () => void;
}

function SideMicrophone({ side, isBusy, onRecord }: SideMicrophoneProps) {
  const navigation = useNavigation<AppNavigation>();
  const speak = useAppText("liveTranslate_tapMicrophone");
  const { role, language, name } = side;
  const canHear = language?.capabilities.transcription ?? true;
  return (
    <RoundButton
      icon={canHear ? Mic : MicOff}
      buttonSize={60}
      iconSize={24}
      buttonColors={language ? sideButtonColors[role] : neutralButtonColors}
      disabled={!canHear || isBusy}
      accessibilityLabel={name ? `${speak}: ${name}` : speak}
      testID={`microphone-${role}`}
      onPress={language ? onRecord : () => openLanguagePicker(navigation, role)}
    />
  );
}

/**
 * One press at a time goes its way, through the question for the microphone, until the user is back. Whatever
 * sounds falls silent first.
 */
function useOnePress(onBeforeMicPress: (() => unknown) | undefined) {
  const isPressed = useRef(false);
  const askForMicrophone = useMicrophoneGrant();
  useFocusEffect(
    useCallback(() => {
      isPressed.current = false;
    }, []),
  );
  return (go: () => void) => {
    if (isPressed.current) return;
    isPressed.current = true;
    voice.silence();
    Promise.resolve(onBeforeMicPress?.())
      .then(askForMicrophone)
      .then((isGranted) => {
        if (isGranted) go();
        else isPressed.current = false;
      })
      .catch(() => {
        isPressed.current = false;
      });
  };
}

const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    justifyContent: "space-around",
    gap: 8,
    marginHorizontal: designSystemSizes.layout.gutter,
  },
  column: {
    flex: 1,
    alignItems: "center",
    gap: liveTranslateStyles.gapBetweenLanguageButtonsAndMicrophones,
  },
  besideEachOther: { flexDirection: "row", justifyContent: "center" },
  language: { maxWidth: "100%", flexShrink: 1 },
  centre: { alignItems: "center", justifyContent: "center" },
  overTabs: { marginBottom: 40 },
});
