/** Texts that outlive a reload of the browser's tab, but not the tab. An app on a phone isn't reloaded. */
export type TabMemory = {
  read(key: string): string | null;
  /** Does nothing where the browser forbids it. */
  write(key: string, text: string): void;
  clear(): void;
};
