/*
 * Takes the push token, turned into a string, and the permission from `expo-notifications`.
 */
import { getDevicePushTokenAsync, requestPermissionsAsync } from "expo-notifications";
import type { PushMessages } from "./types";

export const pushMessages = {
  address: async () => String((await getDevicePushTokenAsync()).data),
  requestPermission: async () => (await requestPermissionsAsync()).granted,
} satisfies PushMessages;
