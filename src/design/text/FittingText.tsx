import { Text } from "react-native";

/** Text that can shrink until it fits its lines (`adjustsFontSizeToFit`) on every platform. */
export const FittingText = Text;
