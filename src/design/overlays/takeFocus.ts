import type { View } from "react-native";
import { accessibility } from "#/platform/accessibility";

/** Lets those who don't see the screen go on from this control, now that the one they used has gone. */
export const takeFocus = (control: View | null): void => accessibility.readFrom(control);
