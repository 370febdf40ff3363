import type { Language } from "#/services/records";
import { DownloadStatus } from "../soundSections";

/** How many sounds of a language are on the device. All fields but the first two are only set for offline languages. */
export interface OfflineStatus {
  isOfflineLanguage: boolean;
  isDownloadable: boolean;
  isDownloading?: boolean;
  isWaiting?: boolean;
  isDownloaded?: boolean;
  numberOfFailedDownloads?: number;
  hasOnlyFailed?: boolean;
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
  const hasOnlyFailed = failed > 0 && failed === statuses.length;
  const isDownloading = input.currentDownloadLanguage?.id === language.id;
  return {
    isOfflineLanguage,
    isDownloadable,
    isDownloading,
    isWaiting: !isDownloading && waiting > 0,
    isDownloaded: waiting === 0 && !hasOnlyFailed,
    numberOfFailedDownloads: failed,
    hasOnlyFailed,
  };
}
