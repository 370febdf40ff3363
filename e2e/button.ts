import type { Page } from "@playwright/test";

/** The button with exactly this name, or with one that matches the pattern. */
export const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true });
