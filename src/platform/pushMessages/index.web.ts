/*
 * In browsers, asking for the address rejects and permission is refused.
 */
import type { PushMessages } from "./types";

export const pushMessages = {
  address: () => Promise.reject(new Error("Messages are pushed to phones only")),
  requestPermission: async () => false,
} satisfies PushMessages;
