import type { Page } from "./types";

export const page = {
  setLanguage: () => {},
  focusNewScreen: () => {},
} satisfies Page as Page;
