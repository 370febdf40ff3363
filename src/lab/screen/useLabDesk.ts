/*
 * Ties a desk to the life of its screen: effects open it, pass on changed surroundings, and stop
 * it when the screen loses focus or the app goes to the background.
 */
import { useFocusEffect } from "@react-navigation/native";
import { useCallback, useEffect, useState } from "react";
import { isAskingForMicrophone } from "#/live_translate/microphone/microphonePermission";
import { appState } from "#/platform/appState";
import { storage } from "#/platform/storage";
import { setLinguisticLabExecutionMode } from "#/state/settingsSection";
import { useAppDispatch } from "#/state/storeAccess";
import { useLinguisticOrchestrator } from "../useLinguisticOrchestrator";
import { LabDesk } from "./LabDesk";
import type { Surroundings } from "./surroundings";

/** Creates one desk for the lifetime of the screen. The microphone closes when the screen is hidden. */
export function useLabDesk(surroundings: Surroundings): LabDesk {
  const lab = useLinguisticOrchestrator();
  const dispatch = useAppDispatch();
  const [desk] = useState(
    () =>
      new LabDesk({
        lab,
        storage,
        storeExecutionMode: (mode) => dispatch(setLinguisticLabExecutionMode(mode)),
      }),
  );
  // Stands before the next effect because React runs them in this order, so the desk is opened
  // before it first gets its surroundings.
  useEffect(() => desk.open(), [desk]);
  useEffect(() => desk.surround(surroundings), [desk, surroundings]);
  // Nothing happens on focus; the returned cleanup does the work. Without useCallback, each render
  // would run it and stop the desk.
  useFocusEffect(useCallback(() => () => void desk.stop(), [desk]));
  useEffect(
    () =>
      appState.subscribe((state) => {
        // While the microphone permission is being asked for, going to the background doesn't stop
        // the desk.
        if (state === "background" && !isAskingForMicrophone()) void desk.stop();
      }),
    [desk],
  );
  return desk;
}
