/*
 * Maps a color theme to the colors of a phrase block. All of them come from one call with one
 * flag, so that text and icons keep their contrast with the background.
 */
import type { ColorTheme } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";

export interface PhraseColors {
  background: string;
  text: string;
  /** For secondary texts beside the sentence. */
  paleText: string;
  icon: string;
  pressedIcon: string;
  alert: string;
}

/** Verified translations have a dark background, machine translations a light one. */
export function getPhraseColors({ content }: ColorTheme, isVerified: boolean): PhraseColors {
  // Brightest has two roles: pale text and pressed icons on the dark background, and the
  // background itself for machine translations.
  const { dark, brightest } = content.backgroundColor;
  if (isVerified)
    return {
      background: dark,
      text: atomColors.N10White,
      paleText: brightest,
      icon: atomColors.N10White,
      pressedIcon: brightest,
      alert: atomColors.Y40YellowCrayola,
    };
  return {
    background: brightest,
    text: atomColors.N90EerieBlack,
    paleText: theme.text.secondary,
    icon: content.iconColor.icon.normal,
    pressedIcon: content.iconColor.icon.pressed,
    alert: atomColors.R80LmrRedDark,
  };
}
