/** What a browser's page does for screen readers and keyboards; phones do it by themselves. */
export interface Page {
  /** The language that the page is read in. */
  setLanguage(culture: string): void;
  /** Leads the focus to a new screen's heading when it went with the old screen. */
  focusNewScreen(): void;
  /** Enter or Space, pressed while no control has the focus. Gives what ends it. */
  onUnfocusedPress(press: () => void): () => void;
}
