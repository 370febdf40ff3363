/** "en" for "en-US", "EN_us" and "en". */
export const baseLanguage = (code: string): string =>
  code.toLowerCase().replace("_", "-").split("-")[0] ?? "";
