import { useIsFocused } from "@react-navigation/native";
import { createContext, useContext, useEffect } from "react";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { useAppSelector } from "#/state/storeAccess";

export interface PushPermission {
  requestPushPermission: () => Promise<void>;
}

export const PushPermissionContext = createContext<PushPermission>({
  requestPushPermission: async () => {},
});

export const usePushPermission = (): PushPermission => useContext(PushPermissionContext);

/** Asks for push messages once the main app is on screen and quiet. */
export function MainAppPushPermission() {
  const isFocused = useIsFocused();
  const isLoading = useAppSelector((state) => state.ui.showLoadingOverlay);
  const { requestPushPermission } = usePushPermission();

  useEffect(() => {
    if (!isFocused || isLoading) return;
    return runAfterStartupCompletionInteractions(() => void requestPushPermission());
  }, [isFocused, isLoading, requestPushPermission]);

  return null;
}
