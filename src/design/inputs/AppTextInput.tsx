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
import { SecretSwitch } from "./SecretSwitch";
import { submitBehaviorInBrowser } from "./submitBehaviorInBrowser";
import { UnderField } from "./UnderField";

export interface AppTextInputProps extends TextInputProps {
  label?: string;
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

const PADDING = 10;

/** The labelled field of forms. */
export function AppTextInput(props: AppTextInputProps) {
  const {
    value = "",
    label,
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
  const isSecret = "secureTextEntry" in props;
  const [focused, setFocused] = useState(false);
  const [textHidden, setTextHidden] = useState(isSecret);
  const ownRef = useRef<TextInput>(null);
  const input = textInputRef ?? ownRef;
  const typed = useScaledFontSize(atomTypography.sizeMultipliers.textInput);
  const bold = useAppSelector(selectAccessibilityBold);

  const showsInvalid = showValidationIndicators && isValid === false;
  const isLive = (focused || value !== "") && !disabled;
  const borderColor = showsInvalid
    ? atomColors.R60LmrRedLight
    : isLive
      ? atomColors.N70DavysGray
      : atomColors.N50Silver;
  const { multiline = false } = inputProps;
  const oneLine = typed.lineHeight + 2 * PADDING + 13;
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

  return (
    <View style={[styles.container, containerStyle]} onLayout={onLayout}>
      {label ? (
        <AppTextBoldSecondary
          fontSizeMultiplier={1.1}
          aria-hidden
          onPress={() => input.current?.focus()}
          style={[styles.label, { color: disabled ? theme.text.pale : atomColors.N90EerieBlack }]}
        >
          {label}
        </AppTextBoldSecondary>
      ) : null}
      <View style={[styles.box, { height, borderColor }, focused && styles.focused]}>
        <TextInput
          {...inputProps}
          {...submitBehaviorInBrowser(inputProps)}
          {...(showsInvalid ? { "aria-invalid": true } : null)}
          ref={input}
          value={value}
          placeholder={placeholder}
          placeholderTextColor={theme.text.pale}
          editable={!disabled}
          secureTextEntry={textHidden}
          accessible
          aria-label={label ?? placeholder}
          accessibilityLabel={label ?? placeholder}
          maxFontSizeMultiplier={1.4}
          onFocus={focus}
          onBlur={blur}
          textAlignVertical={multiline ? "top" : "center"}
          style={[
            styles.input,
            {
              fontSize: typed.fontSize,
              lineHeight: typed.lineHeight,
              fontWeight: bold ? atomTypography.weight.heavy800 : atomTypography.weight.medium500,
              color: disabled ? theme.text.pale : atomColors.N90EerieBlack,
              paddingRight: 12 + (isSecret ? 40 : 0),
            },
            Platform.OS === "android" && { includeFontPadding: false },
            style,
          ]}
        />
        {isSecret ? (
          <SecretSwitch
            textHidden={textHidden}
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

const styles = StyleSheet.create({
  container: { width: "100%" },
  label: { marginBottom: 8 },
  box: { borderWidth: 1.5, borderRadius: 8, backgroundColor: atomColors.N10White },
  focused: { boxShadow: `0 0 0 3px ${atomColors.T20LightCyan}` },
  input: {
    flex: 1,
    width: "100%",
    fontFamily: atomTypography.fontFamily,
    paddingVertical: PADDING,
    paddingLeft: 12,
  },
});
