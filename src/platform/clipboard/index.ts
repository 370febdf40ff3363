import * as ExpoClipboard from "expo-clipboard";
import type { Clipboard } from "./types";

export const clipboard = {
  writeText: async (text) => {
    if (!(await ExpoClipboard.setStringAsync(text))) throw new Error("The clipboard took no text");
  },
} satisfies Clipboard;
