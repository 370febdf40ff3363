/** The system's share sheet. Rejects where there is none. */
export type Sharing = {
  /** null when the user closed it without sharing; otherwise the chosen target, if the system names it. */
  shareText(text: string): Promise<{ target?: string } | null>;
};
