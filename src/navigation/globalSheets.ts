import { lazy } from "react";
import type { GlobalSheetViews } from "#/design/sheets/BottomSheets";

/** The sheets that any screen may open, by name; each is fetched when first opened: `lazy(() => import("…"))`. */
export const sheets: GlobalSheetViews = {
  UserManagementActionsBottomSheet: lazy(() =>
    import("#/organization/users/UserManagementActionsBottomSheet").then((room) => ({
      default: room.UserManagementActionsBottomSheet,
    })),
  ),
  InviteUserBottomSheet: lazy(() =>
    import("#/organization/users/InviteUserBottomSheet").then((room) => ({
      default: room.InviteUserBottomSheet,
    })),
  ),
};
