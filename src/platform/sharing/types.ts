/**
 * The system's share sheet. Resolves with false when the user closed it without sharing, and rejects
 * where there is none.
 */
export type Sharing = {
  isAvailable(): boolean;
  shareText(text: string): Promise<boolean>;
};
