import type { Theme } from "@react-navigation/native";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";

const fontFamily = atomTypography.fontFamily ?? "System";

/** Only the background is used: screens take their colours from the design tokens. */
export const navigationTheme: Theme = {
  dark: false,
  colors: {
    background: atomColors.N10White,
    border: "",
    card: "",
    primary: "",
    text: "",
    notification: "",
  },
  fonts: {
    regular: { fontFamily, fontWeight: "400" },
    medium: { fontFamily, fontWeight: "500" },
    bold: { fontFamily, fontWeight: "700" },
    heavy: { fontFamily, fontWeight: "700" },
  },
};
