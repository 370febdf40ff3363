/*
 * Ties a LanguageDetector to the life of a screen, and gives the screen its state and the
 * microphone's loudness.
 */
import { useCallback, useEffect, useState } from "react";
import { appState } from "#/platform/appState";
import { useWhenLeft } from "#/routes/useWhenLeft";
import { useWatched } from "#/platform/Watched";
import { requestMicrophonePermission } from "../microphone/microphonePermission";
import { RecordAudioPermissionState } from "../microphone/RecordAudioPermissionState";
import { prepareRecording, speechInputMeans } from "../microphone/speechInputMeans";
import { useAmplitude } from "../microphone/useAmplitude";
import { detectLanguage, buildLanguageDetectionFormData } from "./sendSample";
import { LanguageDetector } from "./LanguageDetector";

const means = {
  ...speechInputMeans,
  buildLanguageDetectionFormData,
  detectLanguage,
  requestPermission: async () =>
    (await requestMicrophonePermission()) === RecordAudioPermissionState.Granted,
};

/** A language detector that stops when its screen is left. */
export function useLanguageDetector() {
  // The initializer runs once per mount, so the recorder and the pending request survive later
  // renders.
  const [detector] = useState(() => new LanguageDetector(means));
  const amplitude = useAmplitude(detector.level);
  const { phase, detected } = useWatched(detector.state);
  useEffect(prepareRecording, []);
  useEffect(
    () =>
      appState.subscribe((state) => {
        // putAside spares a start that still waits for permission, as there is no recorder yet,
        // and a sample that is being sent. Leaving the screen calls abandon instead, which cancels
        // those too.
        if (state !== "active") detector.putAside();
      }),
    [detector],
  );
  useWhenLeft(useCallback(() => detector.abandon(), [detector]));
  return { detector, phase, detected, amplitude };
}
