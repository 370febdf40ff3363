/*
 * Takes the target from the system; whatever isn't iOS counts as Android.
 */
import { Platform } from "react-native";
import type { Target } from "./types";

export const target: Target = Platform.OS === "ios" ? "ios" : "android";
export const isWebBuild: boolean = false;
export const isPhone: boolean = true;
