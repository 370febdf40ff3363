import { play } from "#/platform/audioPlayback";
import { keptSounds } from "#/platform/keptSounds";
import { speechStream } from "#/platform/speechStream";
import { isWebBuild } from "#/platform/target";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { AuthTokenHandler } from "#/services/authTokenHandler";
import { callLmrApi, getBackendHeaders } from "#/services/backendClient";
import type { BackendRequest } from "#/services/backendRequest";
import { amplitudeLogger, AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogger";
import { generateSound } from "./generateSound";
import { SpeechTurns } from "./SpeechTurns";
import type { StreamingTtsRequest } from "./StreamingTtsRequest";

/** Browsers can play the plain answer while it arrives; the other address is for phones. */
const getEndpoint = isWebBuild ? ApiEndpoints.textToSpeech : ApiEndpoints.streamingTextToSpeech;

async function describeStream({
  text,
  cultureCode,
  organizationId,
  clientSessionId,
  suppressTrailingSilence = false,
}: StreamingTtsRequest) {
  const endpoint = getEndpoint();
  const data = { text, cultureCode, suppressTrailingSilence };
  const ownHeaders = {
    "Organization-Id": String(organizationId ?? ""),
    "Live-Translate-Client-Session-Id": clientSessionId ?? "",
  };
  return {
    endpoint,
    // Browsers always use `send`: putting the headers together twice would only make the speech come later.
    headers: isWebBuild
      ? {}
      : {
          ...(await getBackendHeaders(endpoint, await AuthTokenHandler.getToken())),
          ...ownHeaders,
          "Content-Type": "application/json",
        },
    body: JSON.stringify(data),
    send: (signal: AbortSignal, fetch?: BackendRequest["fetch"]) =>
      callLmrApi(endpoint, {
        method: "POST",
        data,
        additionalHeaders: { ...ownHeaders, ...(isWebBuild && { "Device-Key": undefined }) },
        signal,
        fetch,
      }),
  };
}

/** All generated speech of the app goes through here, so that two are never heard at once. */
export const speechTurns = new SpeechTurns({
  stream: speechStream,
  play,
  describeStream,
  generate: isWebBuild
    ? undefined
    : ({ text, cultureCode, organizationId }, signal) =>
        generateSound(text, cultureCode, organizationId, undefined, false, signal),
  discard: (source) => keptSounds.remove(source),
  onStreamed: ({ cultureCode, text }) => {
    void amplitudeLogger.log(AmplitudeLogTypes.LIVE_TRANSLATE_SPEECH_GENERATED, {
      cultureCode,
      amountOfCharacters: text.length,
      ...(!isWebBuild && { streaming: true }),
    });
  },
});

/** Speaks while the speech arrives, with no other way when that fails. Resolves at its end. */
export const playStreamingTts = (
  request: StreamingTtsRequest & Required<Pick<StreamingTtsRequest, "onPlaybackStart">>,
): Promise<{ generated: boolean }> => speechTurns.playStreamed(request);

/** Ends whatever generated speech is under way. */
export const cancelStreamingTtsPlayback = (): Promise<void> => speechTurns.cancel();
