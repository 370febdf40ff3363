import { atomColors as c } from "#/design/tokens/atomColors";

/**
 * Green is the first speaker on the staff's side, blue the first on the patient's; yellow and red are further
 * speakers.
 */
export type SpeakerColorVariant = "green" | "blue" | "yellow" | "red" | "neutral";

/** The bubble colours of one speaker. */
export interface ConversationBubblePalette {
  backgroundColor: string;
  dividerColor: string;
  /** Behind verified segments, or behind the whole bubble if all of it is verified. */
  verifiedBackgroundColor: string;
  verifiedIconColor: string;
  playIconColor: string;
  playPressedIconColor: string;
}

const palette = (
  backgroundColor: string,
  verifiedBackgroundColor: string,
  dividerColor: string,
  playIconColor: string,
  playPressedIconColor: string,
  verifiedIconColor: string,
): ConversationBubblePalette => ({
  backgroundColor,
  dividerColor,
  verifiedBackgroundColor,
  verifiedIconColor,
  playIconColor,
  playPressedIconColor,
});

export const bubblePalettes: Record<SpeakerColorVariant, ConversationBubblePalette> = {
  green: palette(
    c.T10MintCream,
    c.T20LightCyan,
    c.T30Opal,
    c.T80LMRTealDark,
    c.T90Skobeloff,
    c.T100DeepJungle,
  ),
  blue: palette(
    c.B10FrostBlue,
    c.B20UranianBlue,
    c.B30LightSkyBlue,
    c.B80LMRBlueDark,
    c.B90LapisLazuli,
    c.B100PrussianBlue,
  ),
  // On the light steps, an icon in step 80 would have too little contrast.
  yellow: palette(
    c.Y10Cornsilk,
    c.Y20LemonMeringue,
    c.Y30Peach,
    c.Y100GoldenBrown,
    c.Y90HarvestGold,
    c.Y100GoldenBrown,
  ),
  red: palette(
    c.R10MistyRose,
    c.R20BabyBlush,
    c.R30CongoPink,
    c.R80LmrRedDark,
    c.R90Carnelian,
    c.R100MaroonWeb,
  ),
  neutral: palette(
    c.N20Cultured,
    c.N30Platinum,
    c.N40LightGray,
    c.N80Jet,
    c.N90EerieBlack,
    c.N80Jet,
  ),
};
