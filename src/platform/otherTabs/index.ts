import type { OtherTabs } from "./types";

export const otherTabs = {
  tell: () => {},
  subscribe: () => () => {},
} satisfies OtherTabs;
