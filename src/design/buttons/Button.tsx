/*
 * Draws a pressable with an icon, a text or both, or a spinner while it is loading. The button
 * type, variation and profile select a colour set, and `colorsInState` then picks from it the
 * colours for the current press or disabled state. Presses go through `usePressOnce`, so a pending
 * promise from `onPress` blocks further ones. Callers add the outer shape through
 * `pressableStyle`, which is applied after the computed size and colours and can override them.
 */
import { useRef } from "react";
import {
  ActivityIndicator,
  Pressable,
  StyleSheet,
  type StyleProp,
  type TextStyle,
  type View,
  type ViewStyle,
} from "react-native";
import type { Icon } from "#/design/icons/Icon";
import { AppTextBoldPrimary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomTypography } from "#/design/tokens/atomTypography";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import {
  buttonStyles,
  ButtonColorProfile,
  ButtonVariation,
  colorsInState,
  type ButtonColorSet,
  type ButtonColorTheme,
  type ButtonType,
} from "./buttonStyles";
import { flushControl } from "./flushControl";
import { useBusyState } from "./useBusyState";
import { usePressOnce } from "./usePressOnce";

export interface ButtonProps {
  buttonType: ButtonType;
  buttonVariation?: `${ButtonVariation}`;
  /**
   * Has an effect only if neither `buttonColors` nor `colorTheme` is given.
   */
  colorProfile?: `${ButtonColorProfile}`;
  colorTheme?: ButtonColorTheme;
  buttonColors?: ButtonColorSet;
  text?: string;
  icon?: Icon;
  iconColor?: string;
  iconSize?: number;
  /**
   * The least width and height, used as given: tablets enlarge only the default.
   */
  buttonSize?: number;
  fontSizeMultiplier?: number;
  disabled?: boolean;
  loading?: boolean;
  /** If it returns a promise, further presses are ignored until that settles. */
  onPress?: () => unknown;
  pressableStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  accessibilityLabel?: string;
  testID?: string;
}

/** The shared body of the three button shapes. */
export function Button({
  buttonType,
  buttonVariation = ButtonVariation.Primary,
  colorProfile = ButtonColorProfile.Standard,
  colorTheme,
  buttonColors,
  text,
  icon: ButtonIcon,
  iconColor,
  iconSize,
  buttonSize,
  fontSizeMultiplier,
  disabled,
  loading,
  onPress,
  pressableStyle,
  textStyle,
  accessibilityLabel,
  testID,
}: ButtonProps) {
  const { isTablet } = useMediaQueries();
  // `loading` withholds the handler but doesn't disable the `Pressable`, which only `disabled`
  // does.
  const press = usePressOnce(loading ? undefined : onPress);
  const button = useRef<View>(null);
  // Its props are spread after `aria-disabled`, so whatever they set for that attribute wins over
  // the value from `disabled`.
  const busyState = useBusyState(button, !!loading);
  // The most specific source wins: a complete set for this button, then the theme's set for this
  // type and variation, then the standard table, the only one that knows colour profiles.
  const colorSet =
    buttonColors ??
    colorTheme?.[buttonType][buttonVariation] ??
    buttonStyles[buttonType][buttonVariation][colorProfile];
  // The tablet factor applies to defaults only: an icon without `iconSize` grows from 24 to 31.2,
  // while an `iconSize` of 24 stays 24.
  const size = buttonSize ?? MIN_PRESSABLE_SIZE * (isTablet ? 1.3 : 1);
  const icon = iconSize ?? 24 * (isTablet ? 1.3 : 1);
  const labelSize = fontSizeMultiplier || atomTypography.sizeMultipliers.buttonText;

  return (
    <Pressable
      {...(buttonType === "text" && flushControl)}
      ref={button}
      role="button"
      aria-label={accessibilityLabel ?? text}
      aria-disabled={disabled || undefined}
      {...busyState}
      testID={testID}
      disabled={disabled}
      onPress={press}
      style={({ pressed }) => {
        const { backgroundColor, borderColor } = colorsInState(colorSet, pressed, disabled);
        return [
          styles.box,
          { minHeight: size, minWidth: size, backgroundColor, borderColor },
          pressableStyle,
        ];
      }}
    >
      {({ pressed }) => {
        // The blank text has no width and is invisible, but takes up the height of a line at the
        // label's size, so the button doesn't get lower when the spinner replaces a one-line text.
        // The spinner's colour ignores presses, since they do nothing now.
        if (loading) {
          return (
            <>
              <ActivityIndicator
                size="small"
                color={colorsInState(colorSet, false, disabled).color}
              />
              {text ? (
                <AppTextBoldPrimary
                  {...hiddenFromScreenreadersProps}
                  fontSizeMultiplier={labelSize}
                  style={styles.spacer}
                >
                  {" "}
                </AppTextBoldPrimary>
              ) : null}
            </>
          );
        }
        // `iconColor` takes precedence over this colour in each state, so an icon that has it
        // looks the same when pressed or disabled.
        const { color } = colorsInState(colorSet, pressed, disabled);
        return (
          <>
            {ButtonIcon ? (
              <ButtonIcon width={icon} height={icon} color={iconColor ?? color} />
            ) : null}
            {text ? (
              <AppTextBoldPrimary
                fontSizeMultiplier={labelSize}
                // Shrinks the text instead of breaking a word.
                adjustsFontSizeToFit
                style={[styles.label, { color }, ButtonIcon ? styles.besideIcon : null, textStyle]}
              >
                {text}
              </AppTextBoldPrimary>
            ) : null}
          </>
        );
      }}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  box: { alignItems: "center", justifyContent: "center" },
  label: { textAlign: "center", flexShrink: 1 },
  besideIcon: { marginLeft: 9 },
  spacer: { width: 0, opacity: 0 },
});
