/*
 * Reads or requests the notification permission and reduces the answer to one state. Without a
 * grant, `canAskAgain` decides: true gives `undetermined`, false gives `denied`.
 */
import {
  getPermissionsAsync,
  requestPermissionsAsync,
  type NotificationPermissionsStatus,
} from "expo-notifications";
import type { PushPermission, PushPermissionState } from "./types";

function stateOf({ granted, canAskAgain }: NotificationPermissionsStatus): PushPermissionState {
  if (granted) return "granted";
  return canAskAgain ? "undetermined" : "denied";
}

export const pushPermission = {
  current: async () => stateOf(await getPermissionsAsync()),
  request: async () => stateOf(await requestPermissionsAsync()),
} satisfies PushPermission;
