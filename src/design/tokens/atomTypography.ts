import { Platform } from "react-native";

export const atomTypography = {
  sizeMultipliers: { tabBarText: 0.8, textInput: 1.2, buttonText: 1.133 },
  lineHeightMultiplier: Platform.OS === "web" ? 1.4 : 4 / 3,
  fontFamily: Platform.select({ ios: "Avenir", web: "Nunito Sans", default: "NunitoSans" }),
  weight: { roman400: "400", medium500: "500", heavy800: "700" },
} as const;
