/*
 * Packs a recorded file as a form, posts it to the backend and logs what was detected. The two
 * steps are separate so that LanguageDetector can read the file once and send the same form again
 * after a failure.
 */
import { files } from "#/platform/files";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend, type Answer } from "#/services/askBackend";
import { amplitudeLogger, AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogger";
import { type DetectedLanguage, readDetectedLanguages } from "./detectionResult";

/**
 * Gives one line such as "sv:0.93,pt:0.05" for the log.
 */
const loggedText = (languages: DetectedLanguage[]) =>
  languages
    .map(({ languageCode, confidence }) => `${languageCode}:${confidence.toFixed(2)}`)
    .join(",");

export async function buildLanguageDetectionFormData(filePath: string): Promise<FormData> {
  const data = new FormData();
  data.append("file", await files.forForm(filePath, "audio.wav", "audio/wav"));
  return data;
}

/** Asks the backend which languages a sample may be in, the most likely first. */
export async function detectLanguage(data: FormData): Promise<Answer<DetectedLanguage[]>> {
  const answer = await askBackend(ApiEndpoints.detectLanguage(), readDetectedLanguages, {
    method: "POST",
    data,
  });
  // Only a successful answer has languages to log. The logging isn't awaited, so it doesn't delay
  // the answer.
  if (answer.ok)
    void amplitudeLogger.log(AmplitudeLogTypes.DETECT_LANGUAGE_CALLED, {
      detectedLanguagesWithConfidence: loggedText(answer.value),
    });
  return answer;
}
