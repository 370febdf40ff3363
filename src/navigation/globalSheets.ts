import { lazy } from "react";
import type { GlobalSheetViews } from "#/design/sheets/BottomSheets";

/** The sheets that any screen may open, by name; each is fetched when first opened. */
export const sheets: GlobalSheetViews = {
  GenderPicker: lazy(() =>
    import("#/languages/GenderPicker").then((room) => ({ default: room.GenderPicker })),
  ),
  LanguageDialectPickerBottomSheetHoc: lazy(() =>
    import("#/languages/LanguageDialectPickerBottomSheetHoc").then((room) => ({
      default: room.LanguageDialectPickerBottomSheetHoc,
    })),
  ),
  LanguageInformationBottomSheetHoc: lazy(() =>
    import("#/languages/LanguageInformationBottomSheetHoc").then((room) => ({
      default: room.LanguageInformationBottomSheetHoc,
    })),
  ),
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
