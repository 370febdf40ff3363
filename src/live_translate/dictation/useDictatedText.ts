import { useEffect, useState } from "react";
import { keepInTab, recallFromTab } from "#/state/keptInTab";
import type { BreakOff } from "../microphone/SpeechInput";

interface DictatedText {
  text: string;
  /** Why its end may lack words. */
  brokenOff?: BreakOff;
}

const KEY = "dictation";

/** The text of the open dictation. It outlives a reload, and ends with its screen. */
export function useDictatedText() {
  const [dictated, setDictated] = useState<DictatedText>(
    () => recallFromTab<DictatedText>(KEY) ?? { text: "" },
  );
  useEffect(() => () => keepInTab(KEY, undefined), []);
  return {
    ...dictated,
    change: (text: string, brokenOff?: BreakOff) => {
      keepInTab(KEY, { text, brokenOff });
      setDictated({ text, brokenOff });
    },
    /** With what is being said: that is what a reload makes of it. */
    keepUnfinished: (text: string) => keepInTab(KEY, { text, brokenOff: "left" }),
  };
}
