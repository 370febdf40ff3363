/*
 * Draws the text field and one main button whose icon, colour and action follow the state of the
 * lab. Typing goes to the desk, a press starts or ends a session there, and the results come back
 * through watched selections of the desk's and the lab's state. While the field is empty, the
 * progress of the models or the countdown of a silent turn lies behind it.
 */
import ArrowUp from "lucide-react-native/icons/arrow-up";
import Mic from "lucide-react-native/icons/mic";
import Square from "lucide-react-native/icons/square";
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { watchDoublePresses } from "#/design/buttons/doublePress";
import { RoundButton } from "#/design/buttons/RoundButton";
import { buttonColorSet } from "#/design/buttons/buttonStyles";
import type { IconProps } from "#/design/icons/Icon";
import { atomColors as c } from "#/design/tokens/atomColors";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { keyboard } from "#/platform/keyboard";
import { selectLinguisticLabShowTurnSilenceCountdown } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useWatched } from "#/platform/Watched";
import { isEditable, isSessionRunning } from "../interactionRules";
import type { LabSituation } from "../labSituation";
import { ComposerProgress } from "./ComposerProgress";
import { LabTextInput } from "./LabTextInput";
import { TurnSilenceCountdown } from "./TurnSilenceCountdown";

/** Where a text is written, and the button that sends it, listens, or ends what is going on. */
export function Composer(situation: LabSituation) {
  const { desk } = situation;
  return (
    <View style={styles.row}>
      <LabTextInput
        value={useWatched(desk.state, ({ text }) => text)}
        onChangeText={(text) => desk.type(text)}
        editable={useWatched(desk.lab.state, isEditable)}
      >
        {useOverlay(situation)}
      </LabTextInput>
      <MainButton {...situation} />
    </View>
  );
}

/** What there is to tell while nothing is written. */
function useOverlay({ desk, isAllowed, surroundings, settings, models }: LabSituation) {
  const text = useOfflineText();
  // Compared without trimming: a single space already hides the overlay, though the button below
  // still counts it as no text.
  const isEmpty = useWatched(desk.state, (choices) => choices.text === "");
  const isSpoken = useWatched(desk.lab.state, ({ active, input }) => active && input === "spoken");
  const showsCountdown = useAppSelector(selectLinguisticLabShowTurnSilenceCountdown);
  // Leaves only after the hooks above have run, so their order stays the same.
  if (!isEmpty) return null;
  const { ready, total, failed, loading, missing, areReady } = models;
  const canSpeak = surroundings.speechInput.every(Boolean);
  // Shown while models are on their way. If some are missing, there is no progress to tell.
  if (isAllowed && canSpeak && !areReady && missing.length === 0) {
    const label = text(failed ? "offline_modelProgressFailed" : "offline_modelProgress", {
      ready,
      total,
    });
    // With 2 of 5 models ready, two fifths of the field are filled. After a failure the bar stays
    // but no longer pulses.
    return (
      <ComposerProgress
        label={label}
        value={{ min: 0, max: total, now: ready }}
        loading={loading && !failed}
      />
    );
  }
  // Progress goes first, so the countdown appears only when the models have nothing to tell.
  if (!showsCountdown || !isSpoken) return null;
  return <TurnSilenceCountdown lab={desk.lab} silenceTimeoutMs={settings.silenceTimeoutMs} />;
}

function MainButton({ desk, isAllowed, surroundings, models }: LabSituation) {
  const endSession = useOfflineText()("linguisticLab_endSession");
  const isRunning = useWatched(desk.lab.state, isSessionRunning);
  const isChoosing = useWatched(desk.lab.state, (now) => now.textLanguageSelectionRequired);
  const hasText = useWatched(desk.state, ({ text }) => text.trim() !== "");
  const isReady = useWatched(desk.state, (choices) => choices.isReady);
  const hasChosen = useWatched(desk.state, ({ selectedSide }) => selectedSide !== undefined);
  // Listening needs speech input on both sides, whichever of them speaks first.
  const canListen = models.areReady && surroundings.speechInput.every(Boolean);
  // A typed text can be sent without the speech models. If the lab asks which language it is in, a
  // side has to be chosen first.
  const canStart = isAllowed && isReady && (hasText || canListen) && (!isChoosing || hasChosen);
  // What is running can be ended even when a new start wouldn't be allowed.
  const disabled = !isRunning && !canStart;
  // The second press of a double press would end what the first one has started.
  const [isDoublePress] = useState(watchDoublePresses);
  const press = () => {
    // Asked before anything else, so a swallowed press doesn't touch the keyboard or the session.
    if (isDoublePress()) return;
    keyboard.dismiss();
    if (isRunning) desk.endSession();
    else void desk.start();
  };
  // Running goes before text: the button ends the session even if something stands in the field.
  return (
    <RoundButton
      icon={isRunning ? Stop : hasText ? ArrowUp : Mic}
      buttonSize={48}
      iconSize={24}
      buttonColors={isRunning ? endingColors : startingColors}
      accessibilityLabel={isRunning ? endSession : hasText ? "Send" : "Start"}
      disabled={disabled}
      onPress={press}
      pressableStyle={disabled && styles.disabled}
    />
  );
}

const Stop = ({ color }: IconProps) => <Square color={color} fill={color} width={18} height={18} />;

/**
 * The icon stays white in each pair, and the third repeats the normal one.
 */
const filled = (normal: string, pressed: string) =>
  buttonColorSet([c.N10White, normal], [c.N10White, pressed], [c.N10White, normal]);
const startingColors = filled(c.T80LMRTealDark, c.T90Skobeloff);
const endingColors = filled(c.R70RossoCorsa, c.R80LmrRedDark);

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "flex-end", gap: 12 },
  disabled: { opacity: 0.4 },
});
