/*
 * Gives `Button` the shape of a pill and fixes its type, leaving colours, presses and the loading
 * state to it.
 */
import { StyleSheet } from "react-native";
import { Button, type ButtonProps } from "./Button";

export type CallToActionButtonProps = Omit<
  ButtonProps,
  "buttonType" | "iconColor" | "iconSize" | "buttonSize" | "fontSizeMultiplier"
>;

/** The main action of a screen: a pill. */
export function CallToActionButton({ pressableStyle, ...props }: CallToActionButtonProps) {
  return (
    <Button {...props} buttonType="callToAction" pressableStyle={[styles.pill, pressableStyle]} />
  );
}

/**
 * The border is there in both variations, so primary and secondary pills are equally large.
 */
const styles = StyleSheet.create({
  pill: {
    flexDirection: "row",
    borderWidth: 2,
    borderRadius: 40,
    paddingHorizontal: 40,
    paddingVertical: 4,
  },
});
