/*
 * Asks the backend for a complete speech, checks that the answer really is sound, logs the
 * generation and stores the bytes as a playable source. A failure at any step rejects, and the log
 * entry is written only after a usable answer.
 */
import { keptSounds } from "#/platform/keptSounds";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { amplitudeLogger, AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogger";
import { describeWholeSpeech } from "./speechRequest";
import type { StreamingTtsRequest } from "./StreamingTtsRequest";
import { readBytes } from "#/services/answerReaders";

async function readSound(response: Response): Promise<Uint8Array<ArrayBuffer>> {
  const type = response.headers.get("Content-Type") ?? "";
  const sound = await readBytes(response);
  // A successful response can still carry JSON or no bytes. Rejecting here keeps such an answer
  // from being stored and replayed as sound.
  if (/json/i.test(type) || sound.length === 0) throw new TypeError("The answer holds no sound.");
  return sound;
}

/** Requests a whole speech and gives a source for `audioPlayback`. Rejects if there is none. */
export async function generateSound(
  request: StreamingTtsRequest,
  signal?: AbortSignal,
): Promise<string> {
  const answer = await askBackend(ApiEndpoints.textToSpeech(), readSound, {
    ...describeWholeSpeech(request),
    signal,
  });
  // Without an HTTP status, the message names the reason given by the answer instead.
  if (!answer.ok) throw new Error(`No speech was generated (${answer.status ?? answer.why}).`);
  void amplitudeLogger.log(AmplitudeLogTypes.LIVE_TRANSLATE_SPEECH_GENERATED, {
    cultureCode: request.cultureCode,
    amountOfCharacters: request.text.length,
  });
  return keptSounds.keep(answer.value);
}
