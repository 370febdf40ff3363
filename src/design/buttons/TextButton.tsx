/*
 * Gives `Button` the look of plain text in a row with its icon, underlined in the secondary
 * variation unless `textStyle` says otherwise.
 */
import { StyleSheet, View } from "react-native";
import { Button, type ButtonProps } from "./Button";

type TextButtonProps = Omit<ButtonProps, "buttonType" | "iconColor" | "buttonSize" | "testID">;

export function TextButton({ pressableStyle, textStyle, ...props }: TextButtonProps) {
  const underlined = props.buttonVariation === "secondary";
  return (
    <View style={styles.wrapper}>
      <Button
        {...props}
        buttonType="text"
        pressableStyle={[styles.row, pressableStyle]}
        textStyle={[{ textDecorationLine: underlined ? "underline" : "none" }, textStyle]}
      />
    </View>
  );
}

/**
 * Centring keeps the button as wide as its content; otherwise it would stretch across the wrapper.
 */
const styles = StyleSheet.create({
  wrapper: { alignItems: "center" },
  row: { flexDirection: "row" },
});
