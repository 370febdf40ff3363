import type { GlobalSheetViews } from "#/design/sheets/BottomSheets";

/** The sheets that any screen may open, by name; each is fetched when first opened. */
export const sheets: GlobalSheetViews = {
  SearchSurvey: () => import("#/discovery/survey/SearchSurvey").then((room) => room.SearchSurvey),
  GenderPicker: () => import("#/languages/GenderPicker").then((room) => room.GenderPicker),
  LanguageDialectPickerBottomSheetHoc: () =>
    import("#/languages/LanguageDialectPickerBottomSheetHoc").then(
      (room) => room.LanguageDialectPickerBottomSheetHoc,
    ),
  LanguageInformationBottomSheetHoc: () =>
    import("#/languages/LanguageInformationBottomSheetHoc").then(
      (room) => room.LanguageInformationBottomSheetHoc,
    ),
  AddToPlaylistBottomSheet: () =>
    import("#/library/sheets/AddToPlaylistBottomSheet").then(
      (room) => room.AddToPlaylistBottomSheet,
    ),
  AddNewPlaylistBottomSheet: () =>
    import("#/library/sheets/AddNewPlaylistBottomSheet").then(
      (room) => room.AddNewPlaylistBottomSheet,
    ),
  LabelImageBottomSheet: () =>
    import("#/library/sheets/LabelImageBottomSheet").then((room) => room.LabelImageBottomSheet),
  PlaylistPickerBottomSheet: () =>
    import("#/library/sheets/PlaylistPickerBottomSheet").then(
      (room) => room.PlaylistPickerBottomSheet,
    ),
  PlaylistActionsBottomSheet: () =>
    import("#/library/sheets/PlaylistActionsBottomSheet").then(
      (room) => room.PlaylistActionsBottomSheet,
    ),
  CopyPlaylistBottomSheet: () =>
    import("#/library/sheets/CopyPlaylistBottomSheet").then((room) => room.CopyPlaylistBottomSheet),
  LibraryOptionsBottomSheet: () =>
    import("#/library/home/LibraryOptionsBottomSheet").then(
      (room) => room.LibraryOptionsBottomSheet,
    ),
  UserManagementActionsBottomSheet: () =>
    import("#/organization/users/UserManagementActionsBottomSheet").then(
      (room) => room.UserManagementActionsBottomSheet,
    ),
  InviteUserBottomSheet: () =>
    import("#/organization/users/InviteUserBottomSheet").then((room) => room.InviteUserBottomSheet),
  SessionActionsBottomSheet: () =>
    import("#/session_log/sheets/SessionActionsBottomSheet").then(
      (room) => room.SessionActionsBottomSheet,
    ),
  SessionCopyBottomSheet: () =>
    import("#/session_log/sheets/SessionCopyBottomSheet").then(
      (room) => room.SessionCopyBottomSheet,
    ),
  BackTranslationBottomSheet: () =>
    import("#/live_translate/backTranslation/BackTranslationBottomSheet").then(
      (room) => room.BackTranslationBottomSheet,
    ),
};
