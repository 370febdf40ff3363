/*
 * Draws an eye button over the right edge of a field and reports each press through `onToggle`. It
 * keeps no state of its own, so picture and `aria-checked` change only when the parent passes a
 * new `textHidden`.
 */
import { Pressable, StyleSheet, View } from "react-native";
import { AppImage } from "#/design/images/AppImage";
import { theme } from "#/design/tokens/theme";

interface SecretSwitchProps {
  /**
   * True gives the slashed eye and an unchecked switch: checked means that the text can be read.
   */
  textHidden: boolean;
  /** Aligns the switch with the text of a "line" field. */
  isAtBottom: boolean;
  onToggle: () => void;
  accessibilityLabel?: string;
}

/** Shows and hides what is typed into a secret field. */
export function SecretSwitch(props: SecretSwitchProps) {
  const { textHidden, isAtBottom, onToggle, accessibilityLabel } = props;
  return (
    <View style={[styles.strip, isAtBottom && styles.atBottom]}>
      <Pressable
        role="switch"
        aria-checked={!textHidden}
        aria-label={accessibilityLabel}
        onPress={onToggle}
        hitSlop={4}
        style={styles.area}
      >
        <AppImage name={textHidden ? "EYE_SLASH" : "EYE"} size={20} tintColor={theme.primary} />
      </Pressable>
    </View>
  );
}

/**
 * `strip` takes its height from the positioned parent. The button's 40 points and `hitSlop` of 4
 * on both sides make a target of 48.
 */
const styles = StyleSheet.create({
  strip: { position: "absolute", right: 5, top: 0, bottom: 0, width: 40, justifyContent: "center" },
  atBottom: { justifyContent: "flex-end" },
  area: { width: 40, height: 40, alignItems: "center", justifyContent: "center", borderRadius: 20 },
});
