import type { OtherTabs } from "./types";

export const otherTabs = {
  tell: (_message: unknown) => {},
  subscribe: (_listener: (message: unknown) => void) => () => {},
} satisfies OtherTabs;
