import type { RefObject } from "react";
import type { ScrollView } from "react-native";

export interface StripArrowsProps {
  strip: RefObject<ScrollView | null>;
}
