import { atomColors } from "./atomColors";

export const theme = {
  primary: atomColors.T80LMRTealDark,
  secondary: atomColors.B80LMRBlueDark,
  text: {
    link: atomColors.T80LMRTealDark,
    /** On dark and teal surfaces. */
    primary: atomColors.N10White,
    /** On light surfaces. */
    secondary: atomColors.N80Jet,
    /** For what matters less, yet has to be read: the palette's own middle grey is too faint for that. */
    pale: "#6B6B6B",
    background: atomColors.N100Black,
    danger: atomColors.N100Black,
  },
  transparentColors: {
    blackTransparent: "#0000000E",
    blackTransparentDark: "#00000080",
    gray3Transparent: "#94949499",
    whiteTransparent: "#FFFFFF59",
    transparent: "#00000000",
  },
} as const;
