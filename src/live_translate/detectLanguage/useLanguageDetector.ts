import { useCallback, useEffect, useRef, useState } from "react";
import { useWhenLeft } from "#/routes/useWhenLeft";
import type { AmplitudePulseHandle } from "../microphone/AmplitudePulse";
import { requestMicrophonePermission } from "../microphone/microphonePermission";
import { RecordAudioPermissionState } from "../microphone/RecordAudioPermissionState";
import { prepareRecording, speechInputMeans } from "../microphone/speechInputMeans";
import type { DetectedLanguage } from "./detectionResult";
import { detectLanguage, readSample } from "./sendSample";
import { LanguageDetector, type LanguageDetectorPhase } from "./LanguageDetector";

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
  const [phase, setPhase] = useState<LanguageDetectorPhase>("idle");
  const [detected, setDetected] = useState<DetectedLanguage[]>();
  const [detector] = useState(() => new LanguageDetector(means));
  useEffect(
    () =>
      detector.listen({
        onPhase: setPhase,
        onDetected: setDetected,
        onLevel: (level) => amplitude.current?.animate(level, level === 0),
      }),
    [detector],
  );
  useEffect(prepareRecording, []);
  useWhenLeft(useCallback(() => detector.abandon(), [detector]));
  return { detector, phase, detected, amplitude };
}
