import { holdToPlay } from "#/platform/audioPlayback";
import { DownloadError, files } from "#/platform/files";
import type { ResponseHead } from "#/platform/files/types";
import { isWebBuild } from "#/platform/target";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { readBytes, readText } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { getApiHeaderHashToken } from "#/services/backendClient";
import { appVersion } from "#/services/deviceInfo";
import type { Culture, TranslationVariant } from "#/services/records";
import { AppFolders } from "../appFolders";
import { hasSoundName } from "./hasSoundName";

export const soundDirectory = `${files.documentsFolder}/${AppFolders.APP}/${AppFolders.SOUNDFILES}`;

/** The recorded voice of one phrase in one language and form. */
export interface PhraseSound {
  labelId: number;
  culture: Culture;
  variant: TranslationVariant;
}

/** "none": the phrase has no recording. */
export type FetchedSound =
  | { outcome: "kept" }
  | { outcome: "none" }
  /** `hold`: only the device has no room for it, and it can still be played now. */
  | { outcome: "failed"; error: unknown; hold?: () => Promise<void> };

/** The recording's path on the device. */
export const getSoundPath = ({ soundChecksum }: TranslationVariant): string =>
  `${soundDirectory}/${soundChecksum}`;

export const isSoundKept = async ({ variant }: PhraseSound): Promise<boolean> =>
  hasSoundName(variant) && files.exists(getSoundPath(variant));

async function readSoundAddress(response: Response): Promise<string> {
  const address = (await readText(response)).trim();
  if (!/^https?:\/\/[^/\s]\S*$/i.test(address)) throw new TypeError("Not an address of a sound");
  return address;
}

/** Guest networks answer any request with their sign-in page, which must not be kept as a sound. */
function refusePage({ status, headers }: ResponseHead): void {
  if (status < 300 && /^text\/html\b/i.test(headers["content-type"] ?? ""))
    throw new TypeError("A page came for a sound");
}

/** Without a limit, phones would wait for ever on a dead connection. */
const HOLD_LIMIT_MS = 10_000;

async function download(
  { labelId, culture, variant }: PhraseSound,
  longestSilenceMs?: number,
): Promise<FetchedSound> {
  // Asks for this variant's own recording, so that no other one is stored under its name.
  const question = ApiEndpoints.getLabelSound(labelId, culture, variant.type);
  const answer = await askBackend(question, readSoundAddress, {
    logAsEvent: false,
    longestWaitMs: longestSilenceMs,
  });
  if (!answer.ok) {
    const isNone = answer.why === "refused" && answer.status === 404;
    return isNone
      ? { outcome: "none" }
      : { outcome: "failed", error: new Error(`Address ${answer.why}: ${answer.status ?? ""}`) };
  }
  // With custom headers browsers send a preflight request, which ordinary file storage refuses.
  const headers: Record<string, string> = isWebBuild
    ? {}
    : { "App-Version": appVersion, ukey: await getApiHeaderHashToken(question) };
  const path = getSoundPath(variant);
  try {
    const { ok, status } = await files.download(answer.value, path, {
      headers,
      onHead: refusePage,
      timeoutMs: longestSilenceMs,
    });
    if (ok) return { outcome: "kept" };
    return status === 404
      ? { outcome: "none" }
      : { outcome: "failed", error: new Error(`Download answered ${status}`) };
  } catch (error) {
    const isForWantOfRoom = error instanceof DownloadError && error.reason.startsWith("storage");
    const hold = () => withinLimit(holdSound(answer.value, headers, path), HOLD_LIMIT_MS);
    return { outcome: "failed", error, ...(isForWantOfRoom && { hold }) };
  }
}

async function holdSound(address: string, headers: Record<string, string>, path: string) {
  const answer = await fetch(address, { headers });
  if (!answer.ok) throw new Error(`Download answered ${answer.status}`);
  holdToPlay(path, await readBytes(answer));
}

const underWay = new Map<string, Promise<FetchedSound>>();

/**
 * Downloads a recording. Concurrent calls for the same one share the download. It fails when nothing has arrived for
 * `longestSilenceMs`: on a dead connection each further press would else wait for the same download.
 */
export function fetchSound(sound: PhraseSound, longestSilenceMs?: number): Promise<FetchedSound> {
  const { soundChecksum } = sound.variant;
  if (!hasSoundName(sound.variant)) return Promise.resolve({ outcome: "none" });
  let fetching = underWay.get(soundChecksum);
  if (!fetching) {
    fetching = download(sound, longestSilenceMs)
      .catch((error: unknown): FetchedSound => ({ outcome: "failed", error }))
      .finally(() => underWay.delete(soundChecksum));
    underWay.set(soundChecksum, fetching);
  }
  return fetching;
}
