import { useCallback, useEffect, useRef, useState } from "react";
import { useWhenLeft } from "#/routes/useWhenLeft";
import { useWatched } from "#/state/Watched";
import type { AmplitudePulseHandle } from "../microphone/AmplitudePulse";
import { requestMicrophonePermission } from "../microphone/microphonePermission";
import { RecordAudioPermissionState } from "../microphone/RecordAudioPermissionState";
import { prepareRecording, speechInputMeans } from "../microphone/speechInputMeans";
import { detectLanguage, readSample } from "./sendSample";
import { LanguageDetector } from "./LanguageDetector";

const means = {
  ...speechInputMeans,
  readSample,
  detectLanguage,
  requestPermission: async () =>
    (await requestMicrophonePermission()) === RecordAudioPermissionState.Granted,
};

/** Listens while its screen is there. */
export function useLanguageDetector() {
  const amplitude = useRef<AmplitudePulseHandle>(null);
  const [detector] = useState(() => {
    const showLevel = (level: number) => amplitude.current?.animate(level, level === 0);
    return new LanguageDetector({ ...means, showLevel });
  });
  const { phase, detected } = useWatched(detector.state);
  useEffect(prepareRecording, []);
  useWhenLeft(useCallback(() => detector.abandon(), [detector]));
  return { detector, phase, detected, amplitude };
}
