/*
 * Draws a form field with its label, a message and, for secrets, a switch that shows the text. The
 * owner holds the text and its validity; only the focus and whether a secret is hidden are kept
 * here. From these and the scaled font sizes each render derives the border colour, the height and
 * the label's position, and hands them to the input, `FloatingLabel`, `SecretSwitch` and
 * `UnderField`. A "line" field has its label inside the frame, a "box" has it above.
 */
import { useRef, useState, type RefObject } from "react";
import {
  Platform,
  StyleSheet,
  TextInput,
  View,
  type BlurEvent,
  type FocusEvent,
  type StyleProp,
  type TextInputProps,
  type ViewStyle,
} from "react-native";
import { selectAccessibilityBold } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { theme } from "#/design/tokens/theme";
import { FloatingLabel } from "./FloatingLabel";
import { SecretSwitch } from "./SecretSwitch";
import { submitBehaviorInBrowser } from "./submitBehaviorInBrowser";
import { UnderField } from "./UnderField";

export interface AppTextInputProps extends TextInputProps {
  label?: string;
  /** "box" has a frame and is used for signing in and up, and in some sheets. */
  variant?: "line" | "box";
  /**
   * Undefined means not judged yet: the border never turns red then, but a message can still show
   * if `showValidationIndicators` is passed as true.
   */
  isValid?: boolean;
  /** Forms pass false until the user first submits or leaves the field. */
  showValidationIndicators?: boolean;
  validationErrorMessage?: string;
  disabled?: boolean;
  toggleSecureTextEntryAccessibilityLabel?: string;
  lengthIndicatorColor?: string;
  textInputRef?: RefObject<TextInput | null>;
  containerStyle?: StyleProp<ViewStyle>;
}

/**
 * Counts in the height computed below as well as in the styles, so both change together.
 */
const BOX_PADDING = 10;
const SPACE_UNDER_LINE_TEXT = 5;

/** The labelled field of forms. */
export function AppTextInput(props: AppTextInputProps) {
  // Left out, `showValidationIndicators` follows `isValid`: false turns the indicators on, true
  // and undefined leave them off.
  const {
    value = "",
    label,
    variant = "line",
    isValid,
    showValidationIndicators = !(isValid ?? true),
    validationErrorMessage,
    disabled = false,
    toggleSecureTextEntryAccessibilityLabel,
    lengthIndicatorColor,
    textInputRef,
    containerStyle,
    style,
    onFocus,
    onBlur,
    onLayout,
    placeholder,
    ...inputProps
  } = props;
  // The presence of the prop decides, not its value. From then on `textHidden` says whether the
  // text is masked, as it is set after the spread `inputProps`.
  const isSecret = "secureTextEntry" in props;
  const [focused, setFocused] = useState(false);
  const [textHidden, setTextHidden] = useState(isSecret);
  const ownRef = useRef<TextInput>(null);
  // The caller's ref takes the place of the own one, so a press on the label of a box reaches the
  // input in both cases.
  const input = textInputRef ?? ownRef;
  const typed = useScaledFontSize(atomTypography.sizeMultipliers.textInput);
  const labelHeight = useScaledFontSize().lineHeight;
  const bold = useAppSelector(selectAccessibilityBold);

  const showsInvalid = showValidationIndicators && isValid === false;
  // A disabled field keeps the silver border even when it holds text.
  const isLive = (focused || value !== "") && !disabled;
  const borderColor = showsInvalid
    ? atomColors.R60LmrRedLight
    : isLive
      ? atomColors.N70DavysGray
      : atomColors.N50Silver;
  const { multiline = false } = inputProps;
  const isBox = variant === "box";
  // Keeps the text and the floating label from running under the switch.
  const spaceAtEnd = isSecret ? 40 : 0;
  const hasFloatingLabel = !isBox && !!label;
  // Unlike `isLive`, this doesn't ask about `disabled`: the label of a disabled field with text
  // must be raised too, or it would lie over the text.
  const isRaised = focused || value !== "";
  const spaceAbove = hasFloatingLabel ? labelHeight : 0;
  // With a text line of 20 and a label line of 18, a box is 20 + 20 + 13 = 53 high and a line
  // field 20 + 18 + 5 = 43. The label's share is there even without a label.
  const oneLine =
    typed.lineHeight + (isBox ? 2 * BOX_PADDING + 13 : labelHeight + SPACE_UNDER_LINE_TEXT);
  // Adds four more lines to the first, with 120 as the least: the 43 from above becomes 43 + 80 =
  // 123.
  const height = multiline ? Math.max(120, oneLine + 4 * typed.lineHeight) : oneLine;
  const showsMessage = showValidationIndicators && isValid !== true && !!validationErrorMessage;

  const focus = (event: FocusEvent) => {
    setFocused(true);
    onFocus?.(event);
  };
  const blur = (event: BlurEvent) => {
    setFocused(false);
    onBlur?.(event);
  };

  // In the input, `inputProps` are spread first so that what is set after them wins, such as
  // `editable` and the two focus handlers. The caller's `style` comes last in its list and can
  // override the computed one.
  return (
    <View style={[styles.container, containerStyle]} onLayout={onLayout}>
      {isBox && label ? (
        <AppTextBoldSecondary
          fontSizeMultiplier={1.1}
          aria-hidden
          onPress={() => input.current?.focus()}
          style={[styles.label, { color: disabled ? theme.text.pale : atomColors.N90EerieBlack }]}
        >
          {label}
        </AppTextBoldSecondary>
      ) : null}
      <View
        style={[
          isBox ? styles.box : styles.line,
          { height, borderColor },
          focused && (isBox ? styles.focusedBox : styles.focusedLine),
        ]}
      >
        <TextInput
          {...inputProps}
          {...submitBehaviorInBrowser(inputProps)}
          {...(showsInvalid ? { "aria-invalid": true } : null)}
          ref={input}
          value={value}
          // While the label isn't raised, it takes the placeholder's place.
          placeholder={hasFloatingLabel && !isRaised ? undefined : placeholder}
          placeholderTextColor={theme.text.pale}
          editable={!disabled}
          secureTextEntry={textHidden}
          accessible
          aria-label={label ?? placeholder}
          accessibilityLabel={label ?? placeholder}
          maxFontSizeMultiplier={1.4}
          onFocus={focus}
          onBlur={blur}
          textAlignVertical={multiline ? "top" : isBox ? "center" : "bottom"}
          style={[
            styles.input,
            isBox
              ? styles.boxInput
              : { paddingTop: spaceAbove, paddingBottom: SPACE_UNDER_LINE_TEXT },
            {
              fontSize: typed.fontSize,
              lineHeight: typed.lineHeight,
              fontWeight: bold ? atomTypography.weight.heavy800 : atomTypography.weight.medium500,
              color: disabled ? theme.text.pale : atomColors.N90EerieBlack,
              paddingRight: (isBox ? 12 : 0) + spaceAtEnd,
            },
            Platform.OS === "android" && { includeFontPadding: false },
            style,
          ]}
        />
        {hasFloatingLabel ? (
          <FloatingLabel
            text={label}
            color={disabled ? theme.text.pale : atomColors.N70DavysGray}
            isRaised={isRaised}
            raisedHeight={height - labelHeight}
            spaceAtEnd={spaceAtEnd}
          />
        ) : null}
        {isSecret ? (
          <SecretSwitch
            textHidden={textHidden}
            isAtBottom={!isBox}
            onToggle={() => setTextHidden(!textHidden)}
            accessibilityLabel={toggleSecureTextEntryAccessibilityLabel ?? label}
          />
        ) : null}
      </View>
      <UnderField
        message={showsMessage ? validationErrorMessage : undefined}
        messageColor={
          isValid === false
            ? atomColors.R80LmrRedDark
            : disabled
              ? theme.text.pale
              : atomColors.N90EerieBlack
        }
        length={value.length}
        maxLength={props.maxLength}
        lengthColor={lengthIndicatorColor ?? atomColors.N90EerieBlack}
      />
    </View>
  );
}

/**
 * Focus is shown by a shadow and not by a wider border, since a shadow takes no room and nothing
 * moves.
 */
const styles = StyleSheet.create({
  container: { width: "100%" },
  label: { marginBottom: 8 },
  box: { borderWidth: 1.5, borderRadius: 8, backgroundColor: atomColors.N10White },
  focusedBox: { boxShadow: `0 0 0 3px ${atomColors.T20LightCyan}` },
  line: { borderBottomWidth: 2 },
  focusedLine: { boxShadow: `0 3px 0 ${atomColors.T20LightCyan}` },
  input: { flex: 1, width: "100%", fontFamily: atomTypography.fontFamily },
  boxInput: { paddingVertical: BOX_PADDING, paddingLeft: 12 },
});
