import { expect, it } from "vitest";
import type { Language } from "#/services/records";
import { DownloadStatus } from "../soundSections";
import { calculateLanguageOfflineStatus, type OfflineStatus } from "./offlineStatus";

const { Succeeded, NotFound, Failed } = DownloadStatus;
const language = (id: number) =>
  ({ id, languageCode: "es-ES", capabilities: { verifiedPhrases: true } }) as Language;

it.each<[string, (DownloadStatus | undefined)[], Language | undefined, Partial<OfflineStatus>]>([
  ["nothing to keep", [], undefined, { isDownloaded: true, isWaiting: false }],
  ["nothing tried yet", [undefined, undefined], undefined, { isWaiting: true }],
  ["on its way", [undefined], language(1), { isDownloading: true, isWaiting: false }],
  [
    "another on its way",
    [Succeeded, undefined],
    language(2),
    { isWaiting: true, isDownloaded: false },
  ],
  [
    "all dealt with",
    [Succeeded, NotFound, Failed],
    undefined,
    { isDownloaded: true, numberOfFailedDownloads: 1 },
  ],
  ["all failed", [Failed, Failed], undefined, { isDownloaded: false, hasOnlyFailed: true }],
])("tells how far an offline language is: %s", (_case, statuses, current, expected) => {
  const checksums = statuses.map((_, index) => `sound${index}`);
  const known = Object.fromEntries(
    statuses.flatMap((status, index) => (status ? [[`sound${index}`, status]] : [])),
  );
  const status = calculateLanguageOfflineStatus({
    language: language(1),
    offlineLanguages: [language(1)],
    downloadedSoundsByCulture: { "es-ES": known },
    targetChecksums: checksums,
    currentDownloadLanguage: current,
  });
  expect(status).toMatchObject(expected);
});
