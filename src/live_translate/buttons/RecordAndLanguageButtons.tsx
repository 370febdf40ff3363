/*
 * Draws a microphone and a language button for both sides and starts a spoken turn from a press.
 * The current route tells whether an exchange is already open, and its turn whether the next one
 * replies to a question. A press on a microphone goes through one guard shared by both sides,
 * which silences playback, asks for the permission and only then opens the turn. A side without a
 * language leads to the language picker instead, past that guard.
 */
import { useFocusEffect, useNavigation, useRoute } from "@react-navigation/native";
import Mic from "lucide-react-native/icons/mic";
import MicOff from "lucide-react-native/icons/mic-off";
import { useCallback, useRef } from "react";
import { StyleSheet, View } from "react-native";
import { LanguageButton } from "#/design/buttons/LanguageButton";
import { RoundButton } from "#/design/buttons/RoundButton";
import { TextSizeLimit } from "#/design/text/TextSizeLimit";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { designSystemSizes } from "#/design/tokens/sizes";
import { voice } from "#/platform/voice/voice";
import type { AppNavigation, LiveTranslateRouteParams } from "#/routes/params";
import { GlobalRoutes, Routes } from "#/routes/routes";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { openLanguagePicker } from "../cycles/languagePickers";
import { liveTranslateStyles } from "../look/liveTranslateStyles";
import { neutralButtonColors, sideButtonColors } from "../look/sideButtonColors";
import { selectTurn } from "../liveTranslateSection";
import { openTurn } from "../turns/openTurn";
import { useMicrophoneGrant } from "./useMicrophoneGrant";
import { type Side, useSides } from "./useSides";

/**
 * Only on these routes are the params read as those of an exchange. Elsewhere `current` stays
 * undefined, and a new turn follows no earlier one.
 */
const outputRoutes: readonly string[] = [
  GlobalRoutes.LiveTranslateOutput,
  Routes.LiveTranslateOutput,
];

interface RecordAndLanguageButtonsProps {
  /** Stops the screen's playback before a recording. */
  onBeforeMicPress?: () => unknown;
}

/** A microphone and a language button for each side, below the language boxes. */
export function RecordAndLanguageButtons({ onBeforeMicPress }: RecordAndLanguageButtonsProps) {
  const navigation = useNavigation<AppNavigation>();
  const route = useRoute();
  const current = outputRoutes.includes(route.name)
    ? ((route.params ?? {}) as LiveTranslateRouteParams)
    : undefined;
  const questionId = useAppSelector((state) => selectTurn(state, current?.cycleId)?.questionId);
  const isReply = questionId !== undefined;
  const { driver, responder } = useSides(isReply);
  const { isLowScreen, isTinyScreen } = useMediaQueries();
  // One guard serves both sides, so the second microphone does nothing while a press on the first
  // is still being handled.
  const pressOnce = useOnePress(onBeforeMicPress);

  // Carries the params of the shown screen over to the next one and passes its cycle id as
  // `after`. Spreading an undefined `current` adds nothing, so a first turn gets just the input
  // mode and an undefined `after`.
  const record = ({ role }: Side) =>
    pressOnce(() =>
      openTurn(
        navigation,
        { speaker: role, questionId },
        { ...current, inputMode: "speech", after: current?.cycleId },
      ),
    );
  const column = (side: Side) => (
    <View style={[styles.column, isLowScreen && styles.besideEachOther]}>
      <SideMicrophone side={side} onRecord={() => record(side)} />
      <View style={styles.language}>
        {/* On the smallest phones larger names would cover the lower box. */}
        <TextSizeLimit value={isTinyScreen ? 1.1 : undefined}>
          <LanguageButton
            languageName={side.name}
            showOnlyAsText={isReply}
            buttonColors={sideButtonColors[side.role]}
            onPress={() => openLanguagePicker(navigation, side.role)}
          />
        </TextSizeLimit>
      </View>
    </View>
  );
  return (
    <View style={[styles.row, isReply && !isLowScreen && styles.overTabs]}>
      {column(driver)}
      {column(responder)}
    </View>
  );
}

interface SideMicrophoneProps {
  side: Side;
  onRecord: () => void;
}

function SideMicrophone({ side, onRecord }: SideMicrophoneProps) {
  const navigation = useNavigation<AppNavigation>();
  const speak = useAppText("liveTranslate_tapMicrophone");
  const { role, language, name } = side;
  // A side without a language counts as able to hear. Otherwise its button would be disabled and
  // couldn't open the picker.
  const canHear = language?.capabilities.transcription ?? true;
  return (
    <RoundButton
      icon={canHear ? Mic : MicOff}
      buttonSize={60}
      iconSize={24}
      buttonColors={language ? sideButtonColors[role] : neutralButtonColors}
      disabled={!canHear}
      accessibilityLabel={name ? `${speak}: ${name}` : speak}
      testID={`microphone-${role}`}
      onPress={language ? onRecord : () => openLanguagePicker(navigation, role)}
    />
  );
}

/**
 * Handles one press at a time until the screen has the focus again: stops all playback, asks for the microphone, then
 * goes on.
 */
function useOnePress(onBeforeMicPress: (() => unknown) | undefined) {
  // A ref and not state, because a second press before the next render must already see the
  // change.
  const isPressed = useRef(false);
  const askForMicrophone = useMicrophoneGrant();
  // The callback has to stay the same between renders. While the screen has the focus,
  // `useFocusEffect` runs a new callback at once, which would clear the flag in the middle of a
  // press.
  useFocusEffect(
    useCallback(() => {
      isPressed.current = false;
    }, []),
  );
  return (go: () => void) => {
    if (isPressed.current) return;
    isPressed.current = true;
    voice.silence();
    // The callback may return a promise or nothing. The permission is asked for after that promise
    // is fulfilled; if it rejects, both the question and `go` are skipped and the next press is
    // accepted.
    Promise.resolve(onBeforeMicPress?.())
      .then(askForMicrophone)
      .then((isGranted) => {
        // After a grant the flag stays set while the next screen opens, so a further press can't
        // open a second turn. It is cleared when this screen gets the focus back.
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
  overTabs: { marginBottom: 40 },
});
