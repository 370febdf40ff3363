/** What web pages need for screen readers and keyboards. Phones do it by themselves. */
export interface Page {
  /** The language that the page is read in. */
  setLanguage(culture: string): void;
  /** Moves the focus to the new screen's heading if it was lost with the old screen. */
  focusNewScreen(): void;
  /** Calls `press` for Enter or Space while no control has the focus. Returns a function that removes the listener. */
  onUnfocusedPress(press: () => void): () => void;
}
