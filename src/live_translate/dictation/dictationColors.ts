/*
 * Gives each dictation colour mode its four colours, taken from the design tokens.
 */
import { atomColors } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";
import { DictationColorMode } from "#/state/settingsState";

export interface DictationColors {
  background: string;
  text: string;
  placeholder: string;
  /** Of the language's name, the counter and the clear button. */
  controls: string;
}

/**
 * Typed as a `Record` over the mode enum, so a mode added there doesn't compile until it has
 * colours here. The placeholder has the text's own colour in the dark and amber modes, while the
 * light mode sets it apart with a theme colour.
 */
export const dictationColors: Record<DictationColorMode, DictationColors> = {
  [DictationColorMode.Light]: {
    background: atomColors.N20Cultured,
    text: atomColors.N100Black,
    placeholder: theme.text.pale,
    controls: atomColors.N70DavysGray,
  },
  [DictationColorMode.Dark]: {
    background: atomColors.N90EerieBlack,
    text: atomColors.N10White,
    placeholder: atomColors.N10White,
    controls: atomColors.N10White,
  },
  [DictationColorMode.Amber]: {
    background: atomColors.N100Black,
    text: atomColors.Y60LMRYellowLight,
    placeholder: atomColors.Y60LMRYellowLight,
    controls: atomColors.N10White,
  },
};
