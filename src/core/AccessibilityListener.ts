import { Dimensions } from "react-native";
import { accessibility } from "#/platform/accessibility";
import type { AccessibilitySettings } from "#/platform/accessibility/types";
import { isWebBuild, target } from "#/platform/target";
import { UserProperties } from "#/services/telemetry/userProperties";
import {
  setAccessibilityBold,
  setAccessibilityDimensions,
  setAccessibilityReduceMotion,
  setAccessibilityScreenReaderEnabled,
} from "#/state/accessibilitySection";
import type { AppDispatch } from "#/state/RootState";

/** Keeps the accessibility section equal to the device's settings. */
export class AccessibilityListener {
  private stops: (() => void)[] = [];
  private known?: AccessibilitySettings;

  constructor(private readonly dispatch: AppDispatch) {}

  async startListeners(): Promise<void> {
    const dimensions = Dimensions.addEventListener("change", ({ window, screen }) =>
      this.dispatch(setAccessibilityDimensions({ window, screen })),
    );
    this.stops.push(() => dimensions.remove());
    if (isWebBuild) return;
    this.stops.push(accessibility.subscribe(this.take));
    const isRunning = this.stops;
    const settings = await accessibility.refresh();
    if (isRunning === this.stops) this.take(settings);
  }

  stopListeners(): void {
    for (const stop of this.stops) stop();
    this.stops = [];
  }

  private readonly take = (settings: AccessibilitySettings) => {
    const { known } = this;
    this.known = settings;
    if (target === "ios" && settings.boldText !== known?.boldText)
      this.dispatch(setAccessibilityBold(settings.boldText));
    if (settings.reduceMotion !== known?.reduceMotion) {
      this.dispatch(setAccessibilityReduceMotion(settings.reduceMotion));
    }
    if (settings.screenReader !== known?.screenReader) {
      this.dispatch(setAccessibilityScreenReaderEnabled(settings.screenReader));
      UserProperties.screenReaderEnabled(settings.screenReader);
    }
  };
}
