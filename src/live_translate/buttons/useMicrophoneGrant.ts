import { useFocusEffect } from "@react-navigation/native";
import { useCallback, useRef } from "react";
import {
  checkMicrophonePermission,
  requestMicrophonePermission,
} from "../microphone/microphonePermission";
import { RecordAudioPermissionState } from "../microphone/RecordAudioPermissionState";

const { Granted } = RecordAudioPermissionState;

/**
 * Gives the way to ask for the microphone, which takes no time where it is known to be allowed. Whoever has gone
 * elsewhere before the answer opens none.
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
