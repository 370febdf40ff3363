import { ApiEndpoints } from "#/services/apiEndpoints";
import { readText } from "#/services/answerReaders";
import { askBackend, type Answer, type Failure } from "#/services/askBackend";
import type { Culture, Id } from "#/services/records";

/** Lets the backend transcribe a whole recording, given as Base64. */
export function transcribeRecording(
  audio: string,
  culture: Culture,
  organizationId?: Id,
): Promise<Answer<string>> {
  return askBackend(ApiEndpoints.speechToText(), readText, {
    method: "POST",
    data: { audio, cultureCode: culture },
    organizationId,
  });
}

/** The backend could read the recording, but found no speech in it. */
export const isNothingHeard = ({ status, words = "" }: Failure): boolean =>
  status === 400 && /speech service error/i.test(words) && /initialsilencetimeout/i.test(words);
