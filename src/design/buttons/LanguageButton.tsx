/*
 * Shows a language name, with a sign for the target gender where there is one, as a button with a
 * chevron or as plain text. `chipColors` chooses the colours of text, circle and chevron together,
 * from the header, the given button colours or the defaults. Both forms draw the name through the
 * same inner function, so its shrinking and line limits are the same in each. Screen readers get
 * one label made of the action, the language and the gender.
 */
import Mars from "lucide-react-native/icons/mars";
import Venus from "lucide-react-native/icons/venus";
import { Pressable, StyleSheet, View } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import type { ColorTheme } from "#/design/themes/colorThemes";
import { selectTextScaleMultiplier } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { TargetGender } from "#/texts/TargetGender";
import { colorsInState, type ButtonColorSet } from "./buttonStyles";
import { FilledChevronDown } from "./FilledChevronDown";
import { flushControl } from "./flushControl";

interface LanguageButtonProps {
  languageName?: string;
  targetGender?: TargetGender;
  onPress?: () => void;
  disabled?: boolean;
  /**
   * Leaves out the press handling, the gender sign and the chevron; only the name remains.
   */
  showOnlyAsText?: boolean;
  /**
   * Has no effect if `header` is given.
   */
  buttonColors?: ButtonColorSet;
  /** It stands on a header of this colour. */
  header?: ColorTheme["header"];
  accessibilityLabel?: string;
}

function chipColors(
  pressed: boolean,
  {
    disabled,
    buttonColors,
    header,
  }: Pick<LanguageButtonProps, "disabled" | "buttonColors" | "header">,
) {
  // On a header only the text reacts to a press; circle and chevron keep their normal colours.
  // `disabled` changes nothing here.
  if (header) {
    const { genericIcons, iconColor } = header;
    return {
      circle: iconColor.background.normal,
      chevron: iconColor.icon.normal,
      text: pressed ? genericIcons.pressed : genericIcons.normal,
    };
  }
  // The chevron takes the text's colour and the circle the fill, so they stay a matching pair when
  // pressed or disabled.
  if (buttonColors) {
    const { color, backgroundColor } = colorsInState(buttonColors, pressed, disabled);
    return { circle: backgroundColor, chevron: color, text: color };
  }
  // `disabled` is tested first, so a disabled button doesn't show the pressed colour.
  const text = disabled
    ? atomColors.N70DavysGray
    : pressed
      ? atomColors.N90EerieBlack
      : atomColors.N80Jet;
  return { circle: atomColors.B10FrostBlue, chevron: atomColors.B80LMRBlueDark, text };
}

export function LanguageButton(props: LanguageButtonProps) {
  const { languageName, targetGender, onPress, disabled, showOnlyAsText, accessibilityLabel } =
    props;
  const { isTablet, isLowScreen } = useMediaQueries();
  const textScale = useAppSelector(selectTextScaleMultiplier);
  const isFemale = targetGender === TargetGender.Feminine;
  // Without a feminine gender this is the word for male, even if the gender is neutral or
  // undefined. It may only be used together with `hasGender`.
  const genderName = useAppText(isFemale ? "female" : "male");
  const hasGender = !!targetGender && targetGender !== TargetGender.Neutral;
  // Drops missing parts, so there is no stray comma: "German" with a feminine target gives
  // "German, " and the word for female, but "German" alone without a gender. If both are missing
  // it is an empty string.
  const spoken = [languageName, hasGender && genderName].filter(Boolean).join(", ");

  // A second line is allowed only for text scales above 1.3 on screens that aren't low. The lower
  // limit for shrinking falls as the scale grows: 0.85 at a scale of 1, but 0.425 at 2, so that
  // enlarged text has more room to shrink before it is cut off.
  const name = (color?: string) => (
    <AppTextBoldSecondary
      fontSizeMultiplier={0.9}
      numberOfLines={textScale > 1.3 && !isLowScreen ? 2 : 1}
      // Shrinks the text, since a shortened "European …" could be several languages.
      adjustsFontSizeToFit
      minimumFontScale={0.85 / textScale}
      style={[styles.name, { color }]}
    >
      {languageName}
    </AppTextBoldSecondary>
  );

  // This return has to stay below the hooks, which must run in the same order on each render even
  // if `showOnlyAsText` changes.
  if (showOnlyAsText) return <View style={styles.line}>{name(chipColors(false, props).text)}</View>;

  // Also Mars when there is no gender, which is why the sign is drawn only if `hasGender` is true.
  const GenderSign = isFemale ? Venus : Mars;
  return (
    <Pressable
      {...flushControl}
      role="button"
      // What it does, and what it says: a label alone would hide the language from screen readers.
      aria-label={accessibilityLabel ? `${accessibilityLabel}: ${spoken}` : spoken || undefined}
      aria-disabled={disabled || undefined}
      disabled={disabled}
      onPress={onPress}
      style={styles.line}
    >
      {({ pressed }) => {
        const colors = chipColors(pressed, props);
        return (
          <>
            {hasGender ? (
              <GenderSign
                width={16}
                height={16}
                strokeWidth={2.5}
                color={colors.text}
                style={styles.gender}
              />
            ) : null}
            {name(colors.text)}
            <View style={styles.chevron}>
              <FilledChevronDown
                size={getHeaderIconSize(isTablet, 16)}
                backgroundColor={colors.circle}
                foregroundColor={colors.chevron}
              />
            </View>
          </>
        );
      }}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  line: {
    flexDirection: "row",
    alignItems: "center",
    minHeight: MIN_PRESSABLE_SIZE,
    flexShrink: 1,
  },
  gender: { marginRight: 2 },
  name: { textAlign: "right", flexShrink: 1 },
  chevron: { marginLeft: 8 },
});
