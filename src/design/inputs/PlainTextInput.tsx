/*
 * Draws a text input without label or frame, in the size and weight that the accessibility
 * settings ask for. One ref, the caller's or its own, serves both the input and
 * `useKeyboardLanguage`, so the language is applied to the field that is shown.
 */
import { useRef, type RefObject } from "react";
import { StyleSheet, TextInput, type TextInputProps } from "react-native";
import { selectAccessibilityBold } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { languageProps } from "#/design/text/textLanguage";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { theme } from "#/design/tokens/theme";
import { submitBehaviorInBrowser } from "./submitBehaviorInBrowser";
import { useKeyboardLanguage } from "./useKeyboardLanguage";

interface PlainTextInputProps extends TextInputProps {
  textInputRef?: RefObject<TextInput | null>;
  fontSizeMultiplier?: number;
  /** Culture of what is typed here: the system's keyboard offers it, screen readers speak it. */
  locale?: string;
}

/** A bare input in the app's font. */
export function PlainTextInput({
  textInputRef,
  fontSizeMultiplier,
  locale,
  style,
  ...props
}: PlainTextInputProps) {
  const ownRef = useRef<TextInput>(null);
  const ref = textInputRef ?? ownRef;
  const { fontSize, lineHeight } = useScaledFontSize(
    fontSizeMultiplier ?? atomTypography.sizeMultipliers.textInput,
  );
  const bold = useAppSelector(selectAccessibilityBold);
  useKeyboardLanguage(ref, locale);

  // The order of the spreads matters: `autoCorrect`, the placeholder's colour and the language are
  // defaults that `props` can replace, while the submit behaviour and the ref come later and win.
  // The caller's `style` likewise lies over the computed size and weight.
  return (
    <TextInput
      autoCorrect={false}
      placeholderTextColor={theme.text.pale}
      {...(locale && languageProps(locale))}
      {...props}
      {...submitBehaviorInBrowser(props)}
      ref={ref}
      style={[
        styles.input,
        {
          fontSize,
          lineHeight,
          fontWeight: bold ? atomTypography.weight.heavy800 : atomTypography.weight.medium500,
        },
        style,
      ]}
    />
  );
}

const styles = StyleSheet.create({
  input: { color: atomColors.N100Black, fontFamily: atomTypography.fontFamily, padding: 10 },
});
