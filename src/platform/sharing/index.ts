import { Share } from "react-native";
import type { Sharing } from "./types";

export const sharing = {
  isAvailable: () => true,
  shareText: async (message) => (await Share.share({ message })).action !== Share.dismissedAction,
} satisfies Sharing;
