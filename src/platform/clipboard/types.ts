/** Rejects when the system refuses. */
export type Clipboard = {
  writeText(text: string): Promise<void>;
};
