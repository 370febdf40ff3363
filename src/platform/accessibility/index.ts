/*
 * Keeps one shared copy of the device's accessibility settings. System events and full readings
 * both pass through `take`, which stores a new object only if something differs and so decides
 * when subscribers are told.
 */
import { AccessibilityInfo } from "react-native";
import { Watched } from "../Watched";
import type { Accessibility, AccessibilitySettings } from "./types";

const settings = new Watched<AccessibilitySettings>({
  boldText: false,
  reduceMotion: false,
  screenReader: false,
});

/**
 * `next` is a new object each time, and `Watched` compares by identity. Without the comparison of
 * the fields, every event would tell all listeners, even if nothing had changed.
 */
function take(change: Partial<AccessibilitySettings>): AccessibilitySettings {
  const known = settings.get();
  const next = { ...known, ...change };
  const changed =
    next.boldText !== known.boldText ||
    next.reduceMotion !== known.reduceMotion ||
    next.screenReader !== known.screenReader;
  if (changed) settings.set(next);
  return settings.get();
}

/**
 * Each question has its own fallback, so one that fails counts as false and doesn't lose the other
 * two answers.
 */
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
  current: settings.get,
  refresh,
  subscribe: (listener) => settings.subscribe(() => listener(settings.get())),
  // Without a view or a running screen reader, no event is sent.
  readFrom: (view) => {
    if (view && settings.get().screenReader)
      AccessibilityInfo.sendAccessibilityEvent(view, "focus");
  },
  // Android ignores the options.
  announce: (text, isUrgent) =>
    AccessibilityInfo.announceForAccessibilityWithOptions(
      text,
      isUrgent ? { priority: "high" } : { queue: true },
    ),
} satisfies Accessibility;
