import { files } from "#/platform/files";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { readText } from "#/services/answerReaders";
import { askBackend, type Answer, type Failure } from "#/services/askBackend";
import type { Culture } from "#/services/records";

/** Has a whole recording written down at once. */
export async function transcribeRecording(
  filePath: string,
  culture: Culture,
  organizationId?: number,
): Promise<Answer<string>> {
  const audio = await files.readBase64(filePath).catch(() => undefined);
  if (audio === undefined) return { ok: false, why: "broken" };
  return askBackend(ApiEndpoints.speechToText(), readText, {
    method: "POST",
    data: { audio, cultureCode: culture },
    additionalHeaders: { "Organization-Id": String(organizationId ?? "") },
  });
}

/** The backend could read the recording, but heard nobody speak in it. */
export const isNothingHeard = ({ status, words = "" }: Failure): boolean =>
  status === 400 && /speech service error/i.test(words) && /initialsilencetimeout/i.test(words);
