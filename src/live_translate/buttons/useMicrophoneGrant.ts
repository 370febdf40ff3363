import { useFocusEffect } from "@react-navigation/native";
import { useCallback, useRef } from "react";
import {
  checkMicrophonePermission,
  requestMicrophonePermission,
} from "../microphone/microphonePermission";
import { RecordAudioPermissionState } from "../microphone/RecordAudioPermissionState";

const { Granted } = RecordAudioPermissionState;

/**
 * Returns a function that asks for the microphone permission. It gives false if the user has left the screen before
 * answering. The permission is checked when the screen opens, so that a press needn't wait for that.
 */
export function useMicrophoneGrant(): () => Promise<boolean> {
  const isGranted = useRef(false);
  const visit = useRef<object>(undefined);
  useFocusEffect(
    useCallback(() => {
      const thisVisit = {};
      visit.current = thisVisit;
      void checkMicrophonePermission().then((state) => {
        if (visit.current === thisVisit) isGranted.current = state === Granted;
      });
      return () => {
        visit.current = undefined;
      };
    }, []),
  );
  return useCallback(async () => {
    const asked = visit.current;
    if (!isGranted.current) isGranted.current = (await requestMicrophonePermission()) === Granted;
    return isGranted.current && visit.current === asked;
  }, []);
}
