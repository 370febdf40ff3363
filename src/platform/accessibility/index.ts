import { AccessibilityInfo } from "react-native";
import type { Accessibility, AccessibilitySettings } from "./types";

let known: AccessibilitySettings = { boldText: false, reduceMotion: false, screenReader: false };
const listeners = new Set<(settings: AccessibilitySettings) => void>();

function take(change: Partial<AccessibilitySettings>): AccessibilitySettings {
  const next = { ...known, ...change };
  const changed =
    next.boldText !== known.boldText ||
    next.reduceMotion !== known.reduceMotion ||
    next.screenReader !== known.screenReader;
  if (!changed) return known;
  known = next;
  for (const listener of listeners) listener(known);
  return known;
}

async function refresh(): Promise<AccessibilitySettings> {
  const [boldText, reduceMotion, screenReader] = await Promise.all([
    AccessibilityInfo.isBoldTextEnabled().catch(() => false),
    AccessibilityInfo.isReduceMotionEnabled().catch(() => false),
    AccessibilityInfo.isScreenReaderEnabled().catch(() => false),
  ]);
  return take({ boldText, reduceMotion, screenReader });
}

AccessibilityInfo.addEventListener("boldTextChanged", (boldText) => void take({ boldText }));
AccessibilityInfo.addEventListener(
  "reduceMotionChanged",
  (reduceMotion) => void take({ reduceMotion }),
);
AccessibilityInfo.addEventListener(
  "screenReaderChanged",
  (screenReader) => void take({ screenReader }),
);
void refresh();

export const accessibility = {
  current: () => known,
  refresh,
  subscribe: (listener) => {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
  readFrom: (view) => {
    if (view && known.screenReader) AccessibilityInfo.sendAccessibilityEvent(view, "focus");
  },
} satisfies Accessibility;
