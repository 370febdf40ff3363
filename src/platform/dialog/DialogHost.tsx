import { useEffect, useSyncExternalStore } from "react";
import { Alert, Platform } from "react-native";
import { appState } from "#/platform/appState";
import { dialogQueue } from "./dialogQueue";
import type { DialogHostProps } from "./types";

/** Shows the system's alerts, one at a time. */
export const DialogHost: (props: DialogHostProps) => null = () => {
  const shown = useSyncExternalStore(dialogQueue.subscribe, dialogQueue.current);

  useEffect(() => {
    if (!shown) return undefined;
    const { id, title, message, buttons, cancelable = false } = shown;
    let times = 0;
    const show = () => {
      times += 1;
      const time = times;
      Alert.alert(
        title,
        message,
        buttons.map((button) => ({ ...button, onPress: () => dialogQueue.close(id, button) })),
        // Showing the alert again dismisses the previous one, which doesn't count as an answer.
        { cancelable, onDismiss: () => time === times && dialogQueue.close(id) },
      );
    };
    show();
    if (Platform.OS !== "android") return undefined;
    // Android silently drops an alert while the app is in the background. Without showing it again, all later ones
    // would wait for its answer.
    return appState.subscribe((state) => {
      if (state === "active") show();
    });
  }, [shown]);

  return null;
};
