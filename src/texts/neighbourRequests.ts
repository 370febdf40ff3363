import { createAction } from "@reduxjs/toolkit";
import type { PublicPackage } from "#/services/records";

// Actions of higher rooms, which this floor can't import.
export const setPublicPackages = createAction<PublicPackage[]>("account/setPublicPackages");
export const fetchPublicPackages = createAction("account/fetchPublicPackages");
export const fetchSelectedPackageKeys = createAction("account/fetchSelectedPackageKeys");
export const fetchContentHighlights = createAction<{ cultureCode: string }>(
  "contentHighlight/fetchContentHighlights",
);
export const startSyncingOfflineLanguages = createAction(
  "offlineLanguages/startSyncingOfflineLanguages",
);
