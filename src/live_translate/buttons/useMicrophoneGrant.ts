import { useFocusEffect } from "@react-navigation/native";
import { useCallback, useRef } from "react";
import {
  checkMicrophonePermission,
  requestMicrophonePermission,
} from "../microphone/microphonePermission";
import { RecordAudioPermissionState } from "../microphone/RecordAudioPermissionState";

const { Granted } = RecordAudioPermissionState;

/** Gives the way to ask for the microphone, which takes no time where it is known to be allowed. */
export function useMicrophoneGrant(): () => Promise<boolean> {
  const isGranted = useRef(false);
  useFocusEffect(
    useCallback(() => {
      let isInFront = true;
      void checkMicrophonePermission().then((state) => {
        if (isInFront) isGranted.current = state === Granted;
      });
      return () => {
        isInFront = false;
      };
    }, []),
  );
  return useCallback(async () => {
    if (!isGranted.current) isGranted.current = (await requestMicrophonePermission()) === Granted;
    return isGranted.current;
  }, []);
}
