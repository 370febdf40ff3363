/*
 * Holds the spacing of the live translate layout and the colours of a hands-free button, which
 * `buttonColorSet` builds from three pairs of colours.
 */
import { buttonColorSet, type ButtonColorSet } from "#/design/buttons/buttonStyles";
import { atomColors as c } from "#/design/tokens/atomColors";

export const liveTranslateStyles = {
  paddingBottom: 8,
  gapBetweenBoxes: 16,
  gapBetweenLanguageButtonsAndMicrophones: 8,
  gapBetweenBoxesAndLanguagePickers: 16,
} as const;

export const handsFreeButtonColors: ButtonColorSet = buttonColorSet(
  [c.R10MistyRose, c.R60LmrRedLight],
  [c.R20BabyBlush, c.R70RossoCorsa],
  [c.N70DavysGray, c.N20Cultured],
);
