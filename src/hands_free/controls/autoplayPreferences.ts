import { useCallback, useRef, useState } from "react";
import {
  selectAutoplayHandsFree,
  selectAutoplayTakeTurns,
  setAutoplayHandsFree,
  setAutoplayTakeTurns,
} from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { UserProperties } from "#/services/telemetry/userProperties";
import { showNotice } from "#/texts/eventTexts";
import { requestHandsFreeAutoplayPreferenceUpdate } from "./handsFreeAutoplayHandler";

/** Automatic playback while taking turns. */
function useTakeTurnsAutoplayPreference() {
  const dispatch = useAppDispatch();
  const autoplayTakeTurns = useAppSelector(selectAutoplayTakeTurns);
  const toggleTakeTurnsAutoplay = useCallback(
    (isOn: boolean) => {
      dispatch(setAutoplayTakeTurns(isOn));
      UserProperties.autoplayTakeTurnsEnabled(isOn);
    },
    [dispatch],
  );
  return { autoplayTakeTurns, toggleTakeTurnsAutoplay };
}

/** Automatic playback in hands-free conversations. A running one has to confirm a change before it is saved. */
function useHandsFreeAutoplayPreference() {
  const dispatch = useAppDispatch();
  const autoplayHandsFree = useAppSelector(selectAutoplayHandsFree);
  const isAsking = useRef(false);
  const [isHandsFreeAutoplayUpdatePending, setIsPending] = useState(false);

  /** Gives whether the setting was changed. */
  const toggleHandsFreeAutoplay = useCallback(
    async (isOn: boolean): Promise<boolean> => {
      if (isAsking.current) return false;
      const answer = requestHandsFreeAutoplayPreferenceUpdate(isOn);
      if (answer) {
        isAsking.current = true;
        setIsPending(true);
        const isRefused = (await answer.catch(() => false)) === false;
        isAsking.current = false;
        setIsPending(false);
        if (isRefused) {
          showNotice("genericError_withTryAgain");
          return false;
        }
      }
      dispatch(setAutoplayHandsFree(isOn));
      UserProperties.autoplayHandsFreeEnabled(isOn);
      return true;
    },
    [dispatch],
  );
  return { autoplayHandsFree, isHandsFreeAutoplayUpdatePending, toggleHandsFreeAutoplay };
}

/** Both settings, as the single one that users see. */
export function useLiveTranslateAutoplayPreference() {
  const { autoplayTakeTurns, toggleTakeTurnsAutoplay } = useTakeTurnsAutoplayPreference();
  const { isHandsFreeAutoplayUpdatePending, toggleHandsFreeAutoplay } =
    useHandsFreeAutoplayPreference();
  const [requested, setRequested] = useState<boolean>();

  const toggleLiveTranslateAutoplay = useCallback(
    async (isOn: boolean): Promise<void> => {
      setRequested(isOn);
      if (await toggleHandsFreeAutoplay(isOn)) toggleTakeTurnsAutoplay(isOn);
      setRequested(undefined);
    },
    [toggleHandsFreeAutoplay, toggleTakeTurnsAutoplay],
  );
  return {
    autoplayLiveTranslate: requested ?? autoplayTakeTurns,
    isLiveTranslateAutoplayUpdatePending: isHandsFreeAutoplayUpdatePending,
    toggleLiveTranslateAutoplay,
  };
}
