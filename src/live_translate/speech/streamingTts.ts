/*
 * Connects the speech turns to the app's real voice, stream, playback, storage and backend, and
 * exports the one instance that players share. The platform decides the route: phones stream from
 * their own endpoint and can fall back to a whole request, while browsers use the whole-speech
 * endpoint for streaming and have no further fallback.
 */
import { play } from "#/platform/audioPlayback";
import { keptSounds } from "#/platform/keptSounds";
import { speechStream } from "#/platform/speechStream";
import type { SpeechRequest } from "#/platform/speechStream/types";
import { isWebBuild } from "#/platform/target";
import { voice } from "#/platform/voice/voice";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { AuthTokenHandler } from "#/services/authTokenHandler";
import { callLmrApi } from "#/services/backendClient";
import { prepareBackendRequest } from "#/services/backendRequest";
import { amplitudeLogger, AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogger";
import { generateSound } from "./generateSound";
import { SpeechTurns } from "./SpeechTurns";
import { describeSpeech, describeWholeSpeech } from "./speechRequest";
import type { StreamingTtsRequest } from "./StreamingTtsRequest";

function describe(speech: StreamingTtsRequest): SpeechRequest {
  // Browsers can play the plain response while it arrives. The streaming endpoint is for phones.
  const [endpoint, request] = isWebBuild
    ? [ApiEndpoints.textToSpeech(), describeWholeSpeech(speech)]
    : [ApiEndpoints.streamingTextToSpeech(), describeSpeech(speech)];
  // Offers the same request in two forms: sent with a given fetch, or described as plain endpoint,
  // headers and body.
  return {
    send: (signal, fetch) => callLmrApi(endpoint, { ...request, signal, fetch }),
    describe: async () => {
      // The token is fetched when the description is asked for, not when this object is built.
      const token = await AuthTokenHandler.getToken();
      const { headers, body } = await prepareBackendRequest(endpoint, request, token);
      return { endpoint, headers, body: String(body) };
    },
  };
}

/** Plays all generated speech of the app. */
export const speechTurns = new SpeechTurns({
  voice,
  stream: speechStream,
  play,
  sounds: keptSounds,
  describe,
  generate: isWebBuild ? undefined : generateSound,
  // Covers streamed speech only. A whole speech is logged where it is generated, so one generation
  // isn't counted twice.
  onStreamed: ({ cultureCode, text }) => {
    void amplitudeLogger.log(AmplitudeLogTypes.LIVE_TRANSLATE_SPEECH_GENERATED, {
      cultureCode,
      amountOfCharacters: text.length,
      ...(!isWebBuild && { streaming: true }),
    });
  },
});
