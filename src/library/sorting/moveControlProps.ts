/*
 * Props for a labelled control tied to one place in a sortable list, with its own content.
 */
import type { ReactNode } from "react";
import type { StyleProp, ViewStyle } from "react-native";
import type { Place } from "./SortableItems";

export interface MoveControlProps {
  label: string;
  place: Place;
  /** Besides moving it. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}
