import { useCallback, useEffect, useLayoutEffect, useState } from "react";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { appState } from "#/platform/appState";
import { useWhenLeft } from "#/routes/useWhenLeft";
import { useAppSelector } from "#/state/storeAccess";
import { useWatched } from "#/platform/Watched";
import { playStopRecordingSound } from "./recordingCues";
import { SpeechInput, type SpeechInputParent } from "./SpeechInput";
import { prepareRecording, speechInputMeans } from "./speechInputMeans";
import { useAmplitude } from "./useAmplitude";

interface SpeechInputOptions extends Omit<SpeechInputParent, "organizationId"> {
  /** Starts recording as soon as possible, without a press. */
  beginsByItself?: boolean;
}

/** Speech input that lives as long as its screen is visible. */
export function useSpeechInput({ beginsByItself = false, ...options }: SpeechInputOptions) {
  const organizationId = useAppSelector(selectCurrentOrganization)?.id;
  const [input] = useState(() => new SpeechInput(speechInputMeans));
  const amplitude = useAmplitude(input.level);
  const { phase, text } = useWatched(input.state);
  const canRecord = options.canRecord && !!options.dialectCultureCode;
  useLayoutEffect(() => input.setParent({ ...options, organizationId, canRecord }));

  // First, so that the other effects' ends hand nothing over to a screen that is gone.
  useEffect(() => () => input.dispose(), [input]);
  useEffect(prepareRecording, []);
  const isWanted = beginsByItself && canRecord;
  // Before the first drawing, which would otherwise show a microphone that waits for a press.
  useLayoutEffect(() => {
    if (isWanted) void input.start();
  }, [input, isWanted]);
  useEffect(
    () =>
      appState.subscribe((state) => {
        if (state !== "active") input.abandon();
      }),
    [input],
  );
  useWhenLeft(
    useCallback(() => {
      if (input.leaveScreen()) playStopRecordingSound("stop-bad");
    }, [input]),
  );
  return { input, phase, text, canRecord, amplitude };
}
