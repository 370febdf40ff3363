/*
 * Lets a browser run the phone app: `EXPO_PUBLIC_TARGET` chooses "android" or "ios", and any other
 * value, or none, gives "web".
 */
import type { Target } from "./types";

const chosen = process.env.EXPO_PUBLIC_TARGET;

export const target: Target = chosen === "android" || chosen === "ios" ? chosen : "web";
export const isWebBuild: boolean = target === "web";
export const isPhone: boolean = !isWebBuild;
