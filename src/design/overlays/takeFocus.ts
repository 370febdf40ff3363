import type { View } from "react-native";
import { accessibility } from "#/platform/accessibility";

/** Moves the screen reader to this control, after the one in use has gone. */
export const takeFocus = (control: View | null): void => accessibility.readFrom(control);
