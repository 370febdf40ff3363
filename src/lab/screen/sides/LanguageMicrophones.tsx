/*
 * Draws a round microphone button for each side and derives its icon, label and availability from
 * whether that side is engaged and can use speech input. Starting and finishing go through the
 * same onPress with the side; the parent has to tell them apart by its own state.
 */
import Mic from "lucide-react-native/icons/mic";
import MicOff from "lucide-react-native/icons/mic-off";
import { StyleSheet, View } from "react-native";
import { RoundButton } from "#/design/buttons/RoundButton";
import type { SideIndex } from "#/offline/contract/labSettings";
import { bothSides, type LanguagePair, sideColors } from "./sideLook";

interface LanguageMicrophonesProps {
  languagePair: LanguagePair;
  /** The side that speaks alone. */
  activeSide?: SideIndex;
  speechInputEnabled: readonly [boolean, boolean];
  /** Either side may speak. */
  handsFreeTurnActive?: boolean;
  disabled: boolean;
  onPress: (side: SideIndex) => void;
}

/** One for each side. While its side may speak, it ends the turn. */
export function LanguageMicrophones(props: LanguageMicrophonesProps) {
  const { languagePair, activeSide, speechInputEnabled, handsFreeTurnActive, disabled } = props;
  return (
    <View style={styles.row}>
      {bothSides.map((side) => {
        // In a hands-free turn both sides are engaged, so either button can finish it.
        const isEngaged = activeSide === side || !!handsFreeTurnActive;
        const canSpeak = speechInputEnabled[side];
        const { name } = languagePair[side];
        // An engaged button ignores both disabled and a lack of speech input, since otherwise a
        // running turn could not be ended here. With disabled set and side 0 active, side 0 can
        // still be pressed and side 1 can't.
        return (
          <View key={side} style={styles.place}>
            <RoundButton
              icon={canSpeak && !isEngaged ? Mic : MicOff}
              buttonSize={60}
              iconSize={24}
              buttonColors={sideColors[side]}
              accessibilityLabel={`${isEngaged ? "Finish speaking" : "Speak"} ${name}`}
              disabled={!isEngaged && (!canSpeak || disabled)}
              onPress={() => props.onPress(side)}
            />
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", gap: 8 },
  place: { flex: 1, alignItems: "center" },
});
