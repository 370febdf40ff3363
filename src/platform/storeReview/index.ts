/*
 * Asks for a review inside the app or opens the app's store page, and answers with a boolean where
 * the system throws. The check for a listing and its opening use the same address, so they can't
 * disagree.
 */
import * as Application from "expo-application";
import * as ExpoStoreReview from "expo-store-review";
import { Linking, Platform } from "react-native";
import type { StoreReview } from "./types";

function storeAddress(): string | null {
  const listed = ExpoStoreReview.storeUrl();
  if (listed) return listed;
  // Android's address needs only the app's own id, while elsewhere a missing store URL means no
  // listing.
  return Platform.OS === "android" ? `market://details?id=${Application.applicationId}` : null;
}

export const storeReview = {
  hasStoreListing: () => storeAddress() !== null,
  requestInAppReview: async () => {
    try {
      if (!(await ExpoStoreReview.isAvailableAsync())) return false;
      // The true that follows means that the request went through, not that the user wrote a
      // review.
      await ExpoStoreReview.requestReview();
      return true;
    } catch {
      return false;
    }
  },
  openStoreListing: async () => {
    const address = storeAddress();
    if (!address) return false;
    try {
      await Linking.openURL(address);
      return true;
    } catch {
      return false;
    }
  },
} satisfies StoreReview;
