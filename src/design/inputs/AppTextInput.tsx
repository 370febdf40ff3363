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
import { AppTextHeaderBold } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atoms";
import { theme } from "#/design/tokens/theme";
import { FloatingLabel } from "./FloatingLabel";
import { SecretSwitch } from "./SecretSwitch";
import { submitBehaviorInBrowser } from "./submitBehaviorInBrowser";
import { UnderField } from "./UnderField";

export interface AppTextInputProps extends TextInputProps {
  label?: string;
  variant?: "line" | "box";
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

/** The labelled field of forms. */
export function AppTextInput(props: AppTextInputProps) {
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
  const isSecret = "secureTextEntry" in props;
  const [focused, setFocused] = useState(false);
  const [textHidden, setTextHidden] = useState(isSecret);
  const ownRef = useRef<TextInput>(null);
  const input = textInputRef ?? ownRef;
  const typed = useScaledFontSize(atomTypography.sizeMultipliers.textInput);
  const { lineHeight: labelLineHeight } = useScaledFontSize(1);
  const bold = useAppSelector(selectAccessibilityBold);

  const isBox = variant === "box";
  const showsInvalid = showValidationIndicators && isValid === false;
  const isLive = (focused || value !== "") && !disabled;
  const borderColor = showsInvalid
    ? atomColors.R60LmrRedLight
    : isLive
      ? atomColors.N70DavysGray
      : atomColors.N50Silver;
  const { multiline = false } = inputProps;
  const lineHeight = isBox ? typed.lineHeight + 33 : typed.lineHeight + labelLineHeight + 5;
  const height = multiline ? Math.max(120, lineHeight + 4 * typed.lineHeight) : lineHeight;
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
      {isBox && label ? (
        <AppTextHeaderBold
          maxFontSizeMultiplier={1.4}
          aria-hidden
          style={[
            styles.fixedLabel,
            { color: disabled ? atomColors.N60SpanishGray : atomColors.N90EerieBlack },
          ]}
        >
          {label}
        </AppTextHeaderBold>
      ) : null}
      <View
        style={[
          isBox ? styles.box : styles.line,
          { height, borderColor },
          focused && (isBox ? styles.focusedBox : { boxShadow: `0 2px 0 ${borderColor}` }),
        ]}
      >
        <TextInput
          {...inputProps}
          {...submitBehaviorInBrowser(inputProps)}
          {...(showsInvalid ? { "aria-invalid": true } : null)}
          ref={input}
          value={value}
          // A label at rest stands where the placeholder would be.
          placeholder={isBox || !label || focused || value ? placeholder : undefined}
          placeholderTextColor={theme.text.pale}
          editable={!disabled}
          secureTextEntry={textHidden}
          accessible
          aria-label={label ?? placeholder}
          accessibilityLabel={label ?? placeholder}
          maxFontSizeMultiplier={1.4}
          onFocus={focus}
          onBlur={blur}
          textAlignVertical={
            multiline ? "top" : isBox && Platform.OS === "android" ? "center" : "bottom"
          }
          style={[
            styles.input,
            {
              fontSize: typed.fontSize,
              lineHeight: typed.lineHeight,
              fontWeight: bold ? atomTypography.weight.heavy800 : atomTypography.weight.medium500,
              color: disabled ? atomColors.N60SpanishGray : atomColors.N90EerieBlack,
              paddingTop: isBox ? 10 : label ? labelLineHeight : 0,
              paddingBottom: isBox ? 10 : 5,
              paddingLeft: isBox ? 12 : 0,
              paddingRight: (isBox ? 12 : 0) + (isSecret ? 40 : 0),
            },
            isBox && Platform.OS === "android" && { includeFontPadding: false },
            style,
          ]}
        />
        {!isBox && label ? (
          <FloatingLabel
            label={label}
            disabled={disabled}
            raised={focused || value !== ""}
            raisedOffset={typed.lineHeight + 5}
            spaceAtEnd={isSecret ? 40 : 0}
            onPress={() => {
              if (!input.current?.isFocused()) input.current?.focus();
            }}
          />
        ) : null}
        {isSecret ? (
          <SecretSwitch
            textHidden={textHidden}
            onToggle={() => setTextHidden(!textHidden)}
            accessibilityLabel={toggleSecureTextEntryAccessibilityLabel ?? label}
            atBottom={!isBox}
          />
        ) : null}
      </View>
      <UnderField
        message={showsMessage ? validationErrorMessage : undefined}
        messageColor={
          isValid === false
            ? atomColors.R80LmrRedDark
            : disabled
              ? atomColors.N60SpanishGray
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
  fixedLabel: { marginBottom: 8 },
  line: { borderBottomWidth: 2 },
  box: { borderWidth: 1.5, borderRadius: 5, backgroundColor: atomColors.N10White },
  focusedBox: { boxShadow: `0 0 0 3px ${atomColors.T20LightCyan}` },
  input: { flex: 1, width: "100%", fontFamily: atomTypography.fontFamily },
});
