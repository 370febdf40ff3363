import { useAppText } from "#/texts/appText";
import type { OfflineStatus } from "./offlineStatus";

/** Describes the status of an offline language. Empty for other languages. */
export function useOfflineStatusText(status: OfflineStatus): string {
  const downloading = useAppText("sound_downloading");
  const waiting = useAppText("sound_waiting");
  const downloaded = useAppText("sound_downloaded");
  const failed = `${status.numberOfFailedDownloads} ${useAppText("sound_failed")}`;
  if (!status.isOfflineLanguage) return "";
  if (status.isDownloading) return `${downloading}...`;
  if (status.isDownloaded)
    return status.numberOfFailedDownloads ? `${downloaded} (${failed})` : downloaded;
  return status.hasOnlyFailed ? failed : `${waiting}...`;
}
