/*
 * Draws a pressable row of icon, centred text and an empty box that balances the icon, and sends
 * its presses through `usePressOnce`. The caller's styles come last in each style array, so they
 * win where both set the same property.
 */
import type { ReactNode } from "react";
import {
  Pressable,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from "react-native";
import { usePressOnce } from "#/design/buttons/usePressOnce";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";

export interface SsoButtonStyles {
  pressableStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  iconContainerStyle?: StyleProp<ViewStyle>;
  textFontSizeMultiplier?: number;
}
interface SsoButtonProps extends SsoButtonStyles {
  /**
   * The return value matters: a promise holds back further presses while it is pending, anything
   * else lets them through.
   */
  handlePress: () => unknown;
  text: string;
  icon: ReactNode;
}

/** The look that identity providers ask for: their sign, and a plain white button. */
export function SsoButton(props: SsoButtonProps) {
  const { handlePress, text, icon, textFontSizeMultiplier = 1.1 } = props;
  const press = usePressOnce(handlePress);
  return (
    <Pressable
      role="button"
      aria-label={text}
      onPress={press}
      style={[styles.button, props.pressableStyle]}
    >
      <View style={[styles.side, props.iconContainerStyle]}>{icon}</View>
      <AppTextSecondary
        fontSizeMultiplier={textFontSizeMultiplier}
        adjustsFontSizeToFit
        style={[styles.text, props.textStyle]}
      >
        {text}
      </AppTextSecondary>
      <View style={[styles.side, styles.spare]} />
    </Pressable>
  );
}

/**
 * At the full width of 400, padding and border take 34 and leave 366. The two sides take 60 each,
 * so the text gets 246 in the middle. A longer text first uses up the spare box, which shrinks far
 * more readily than the text, while the icon's side keeps its width.
 */
const styles = StyleSheet.create({
  button: {
    width: "100%",
    maxWidth: 400,
    alignSelf: "center",
    flexDirection: "row",
    alignItems: "center",
    backgroundColor: atomColors.N10White,
    borderWidth: 1,
    borderColor: atomColors.N90EerieBlack,
    borderRadius: 40,
    paddingVertical: 12,
    paddingHorizontal: 16,
  },
  side: { width: 60, alignItems: "center" },
  /** Keeps the text in the middle as long as its words don't need the room. */
  spare: { flexShrink: 100 },
  text: { flexGrow: 1, flexShrink: 1, textAlign: "center", color: atomColors.N90EerieBlack },
});
