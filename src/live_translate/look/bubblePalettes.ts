import { atomColors as c } from "#/design/tokens/atomColors";

/** Green and blue are the first voice of the staff and of the patient, yellow and red two further ones. */
export type SpeakerColorVariant = "green" | "blue" | "yellow" | "red" | "neutral";

/** The colours of one voice. */
export interface ConversationBubblePalette {
  backgroundColor: string;
  dividerColor: string;
  /** Behind what people have checked: a part of a bubble, or all of it. */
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
  // Its steps 80 and 90 can hardly be seen on the light ones.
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
