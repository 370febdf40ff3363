import type { Language } from "#/services/records";
import { DownloadStatus } from "../soundSections";

/** How far the sounds of a language are. The last four are there for offline languages only. */
export interface OfflineStatus {
  isOfflineLanguage: boolean;
  isDownloadable: boolean;
  isDownloading?: boolean;
  isWaiting?: boolean;
  isDownloaded?: boolean;
  numberOfFailedDownloads?: number;
}

export function calculateLanguageOfflineStatus(input: {
  language: Language;
  offlineLanguages: readonly Language[];
  downloadedSoundsByCulture: Record<string, Record<string, DownloadStatus>>;
  targetChecksums: readonly string[];
  currentDownloadLanguage?: Language;
}): OfflineStatus {
  const { language, targetChecksums } = input;
  const isOfflineLanguage = input.offlineLanguages.some(({ id }) => id === language.id);
  const isDownloadable = language.capabilities.verifiedPhrases;
  if (!isOfflineLanguage) return { isOfflineLanguage, isDownloadable };

  const known = input.downloadedSoundsByCulture[language.languageCode] ?? {};
  const statuses = targetChecksums.map((checksum) => known[checksum] ?? DownloadStatus.Waiting);
  const waiting = statuses.filter((status) => status === DownloadStatus.Waiting).length;
  const failed = statuses.filter((status) => status === DownloadStatus.Failed).length;
  const isDownloading = input.currentDownloadLanguage?.id === language.id;
  return {
    isOfflineLanguage,
    isDownloadable,
    isDownloading,
    isWaiting: !isDownloading && statuses.length > 0 && waiting === statuses.length,
    // A language of which every sound failed has nothing to offer.
    isDownloaded: waiting === 0 && (failed === 0 || failed < statuses.length),
    numberOfFailedDownloads: failed,
  };
}
