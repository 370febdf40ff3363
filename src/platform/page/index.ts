import type { Page } from "./types";

export const page = {
  setLanguage: () => {},
  focusNewScreen: () => {},
  onUnfocusedPress: () => () => {},
} satisfies Page as Page;
