import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import { Dimensions, type ScaledSize } from "react-native";
import type { RootState } from "#/state/RootState";

interface AccessibilityState {
  bold: boolean;
  reduceMotion: boolean;
  screenReaderEnabled: boolean;
  windowDimensions: ScaledSize;
  screenDimensions: ScaledSize;
}

const accessibilitySection = createSlice({
  name: "accessibility",
  initialState: (): AccessibilityState => ({
    bold: false,
    reduceMotion: false,
    screenReaderEnabled: false,
    windowDimensions: Dimensions.get("window"),
    screenDimensions: Dimensions.get("screen"),
  }),
  reducers: {
    setAccessibilityBold(state, { payload }: PayloadAction<boolean>) {
      state.bold = payload;
    },
    setAccessibilityReduceMotion(state, { payload }: PayloadAction<boolean>) {
      state.reduceMotion = payload;
    },
    setAccessibilityScreenReaderEnabled(state, { payload }: PayloadAction<boolean>) {
      state.screenReaderEnabled = payload;
    },
    setAccessibilityDimensions(
      state,
      { payload }: PayloadAction<{ window: ScaledSize; screen: ScaledSize }>,
    ) {
      state.windowDimensions = payload.window;
      state.screenDimensions = payload.screen;
    },
  },
});

export const {
  setAccessibilityBold,
  setAccessibilityReduceMotion,
  setAccessibilityScreenReaderEnabled,
  setAccessibilityDimensions,
} = accessibilitySection.actions;
export const accessibilityReducer = accessibilitySection.reducer;

export const selectAccessibility = (state: RootState) => state.accessibility;
export const selectAccessibilityBold = (state: RootState) => state.accessibility.bold;
export const selectAccessibilityReduceMotion = (state: RootState) =>
  state.accessibility.reduceMotion;
export const selectAccessibilityScreenReaderEnabled = (state: RootState) =>
  state.accessibility.screenReaderEnabled;

declare module "#/state/RootState" {
  interface RootState {
    accessibility: ReturnType<typeof accessibilityReducer>;
  }
}
