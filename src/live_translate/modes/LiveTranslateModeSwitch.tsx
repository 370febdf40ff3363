import type { ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { currentControl } from "#/design/buttons/flushControl";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { BetaPill } from "./BetaPill";
import { ModeText } from "./ModeText";

interface LiveTranslateModeSwitchProps {
  handsOnLabel: string;
  handsFreeLabel: string;
  selectedMode: "takeTurns" | "handsFree";
  onHandsOnPress: () => void;
  onHandsFreePress: () => void;
}

/** Switches between taking turns and a hands-free conversation. */
export function LiveTranslateModeSwitch(props: LiveTranslateModeSwitchProps) {
  const { handsOnLabel, handsFreeLabel, selectedMode, onHandsOnPress, onHandsFreePress } = props;
  return (
    <View style={styles.track}>
      <Mode
        label={handsOnLabel}
        isSelected={selectedMode === "takeTurns"}
        onPress={onHandsOnPress}
      />
      <Mode
        label={handsFreeLabel}
        isSelected={selectedMode === "handsFree"}
        onPress={onHandsFreePress}
      >
        <BetaPill />
      </Mode>
    </View>
  );
}

interface ModeProps {
  label: string;
  isSelected: boolean;
  onPress: () => void;
  children?: ReactNode;
}

function Mode({ label, isSelected, onPress, children }: ModeProps) {
  const { width, height } = useMediaQueries();
  return (
    <Pressable
      {...(isSelected && currentControl)}
      role="button"
      aria-label={label}
      aria-pressed={isSelected}
      // React Native ignores `aria-pressed`.
      aria-selected={isSelected}
      onPress={isSelected ? undefined : onPress}
      style={({ pressed }) => [
        styles.mode,
        width < 400 && styles.narrow,
        height < 700 && styles.low,
        isSelected && styles.selected,
        pressed && !isSelected && styles.pressed,
      ]}
    >
      <ModeText
        size={14 / 15}
        numberOfLines={1}
        style={{
          flexShrink: 1,
          textAlign: "center",
          color: isSelected ? atomColors.N90EerieBlack : atomColors.N70DavysGray,
        }}
      >
        {label}
      </ModeText>
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  track: {
    alignSelf: "stretch",
    flexDirection: "row",
    padding: 4,
    borderWidth: 1,
    borderColor: atomColors.N30Platinum,
    borderRadius: 100,
    backgroundColor: atomColors.N20Cultured,
  },
  mode: {
    flex: 1,
    minWidth: 124,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderRadius: 100,
  },
  // The longer label gets more room, so that both stay on one line.
  narrow: { flexBasis: "auto", minWidth: 0, gap: 6, paddingHorizontal: 8 },
  low: { paddingVertical: 6 },
  selected: {
    backgroundColor: atomColors.N10White,
    boxShadow: "0px 1px 3px rgba(0, 0, 0, 0.06)",
  },
  pressed: { opacity: 0.8 },
});
