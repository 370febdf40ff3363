import type { Page } from "@playwright/test";

/** The button of this very name, or of one that fits the pattern. */
export const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });
