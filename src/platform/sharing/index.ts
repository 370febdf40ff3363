/*
 * Shares text through React Native's share sheet and reports a dismissal as null.
 */
import { Share } from "react-native";
import type { Sharing } from "./types";

export const sharing = {
  shareText: async (message) => {
    const result = await Share.share({ message });
    if (result.action === Share.dismissedAction) return null;
    return { target: result.activityType ?? undefined };
  },
} satisfies Sharing;
