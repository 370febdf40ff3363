import { play } from "#/platform/audioPlayback";
import { keptSounds } from "#/platform/keptSounds";
import { speechStream } from "#/platform/speechStream";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { AuthTokenHandler } from "#/services/authTokenHandler";
import { getBackendHeaders } from "#/services/backendClient";
import { amplitudeLogger, AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogger";
import { generateSound } from "./generateSound";
import { SpeechTurns } from "./SpeechTurns";
import type { StreamingTtsRequest } from "./StreamingTtsRequest";

async function describeStream({
  text,
  cultureCode,
  organizationId,
  clientSessionId,
  suppressTrailingSilence = false,
}: StreamingTtsRequest) {
  const endpoint = ApiEndpoints.streamingTextToSpeech();
  const headers = await getBackendHeaders(endpoint, await AuthTokenHandler.getToken());
  return {
    endpoint,
    headers: {
      ...headers,
      "Content-Type": "application/json",
      "Organization-Id": String(organizationId ?? ""),
      "Live-Translate-Client-Session-Id": clientSessionId ?? "",
    },
    body: JSON.stringify({ text, cultureCode, suppressTrailingSilence }),
  };
}

/** All generated speech of the app goes through here, so that two are never heard at once. */
export const speechTurns = new SpeechTurns({
  stream: speechStream,
  play,
  describeStream,
  generate: ({ text, cultureCode, organizationId }, signal) =>
    generateSound(text, cultureCode, organizationId, undefined, false, signal),
  discard: (source) => keptSounds.remove(source),
  onStreamed: ({ cultureCode, text }) => {
    void amplitudeLogger.log(AmplitudeLogTypes.LIVE_TRANSLATE_SPEECH_GENERATED, {
      cultureCode,
      amountOfCharacters: text.length,
      streaming: true,
    });
  },
});

/** Speaks while the speech arrives, with no other way when that fails. Resolves at its end. */
export const playStreamingTts = (
  request: StreamingTtsRequest & Required<Pick<StreamingTtsRequest, "onPlaybackStart">>,
): Promise<{ generated: boolean }> => speechTurns.playStreamed(request);

/** Ends whatever generated speech is under way. */
export const cancelStreamingTtsPlayback = (): Promise<void> => speechTurns.cancel();
