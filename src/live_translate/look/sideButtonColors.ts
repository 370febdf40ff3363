/*
 * Builds the button colours for each side and for neutral buttons from three pairs each. They
 * share one grey as the last pair; the neutral set also starts with it.
 */
import { buttonColorSet } from "#/design/buttons/buttonStyles";
import { atomColors as c } from "#/design/tokens/atomColors";

const grey: [string, string] = [c.N70DavysGray, c.N20Cultured];
export const neutralButtonColors = buttonColorSet(grey, [c.N80Jet, c.N30Platinum], grey);
/** For the microphone and the language button of each side. */
export const sideButtonColors = {
  driver: buttonColorSet(
    [c.T90Skobeloff, c.T10MintCream],
    [c.T100DeepJungle, c.T20LightCyan],
    grey,
  ),
  responder: buttonColorSet(
    [c.B90LapisLazuli, c.B10FrostBlue],
    [c.B100PrussianBlue, c.B20UranianBlue],
    grey,
  ),
};
