/** What screen readers learn from a browser's page; phones tell them by themselves. */
export interface Page {
  /** The language that the page is read in. */
  setLanguage(culture: string): void;
  /** Leads the focus to a new screen's heading when it went with the old screen. */
  focusNewScreen(): void;
}
