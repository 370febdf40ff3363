/** The system's share sheet. Rejects where there is none. */
export type Sharing = {
  /** Null when the user closed it without sharing; else the chosen target, where the system names it. */
  shareText(text: string): Promise<{ target?: string } | null>;
};
