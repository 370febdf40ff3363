import type { Action } from "@reduxjs/toolkit";
import { getSheetCallbacks } from "#/state/sheetCallbacks";
import * as ui from "#/state/uiSection";
import type { RootState } from "#/state/RootState";

interface GlobalSheet {
  isOpen: (state: RootState) => boolean;
  /** What the sheet itself sends when it closes. */
  close: () => Action;
  /** For sheets that ask for an answer. */
  getOnCancel?: () => (() => void) | undefined;
}

/** The sheets that any screen may open, the lowest first. */
const table = {
  SearchSurvey: {
    isOpen: (state) => ui.selectSearchSurvey(state).visible,
    close: () => ui.setSearchSurvey({ show: false }),
  },
  PlaylistPickerBottomSheet: {
    isOpen: (state) => state.ui.showPlaylistAndAreaPicker === true,
    close: () => ui.setShowPlaylistAndAreaPicker(false),
  },
  GenderPicker: {
    isOpen: (state) => ui.selectGenderPickerBottomSheet(state).visible,
    close: ui.closeGenderPickerBottomSheet,
    getOnCancel: () => getSheetCallbacks("genderPickerBottomSheet").onCancel,
  },
  AddToPlaylistBottomSheet: {
    isOpen: (state) => ui.selectAddToPlaylistBottomSheet(state).visible,
    close: ui.closeAddToPlaylistBottomSheet,
  },
  AddNewPlaylistBottomSheet: {
    isOpen: (state) => ui.selectAddNewPlaylistBottomSheet(state).visible,
    close: ui.closeAddNewPlaylistBottomSheet,
  },
  LabelImageBottomSheet: {
    isOpen: (state) => ui.selectLabelImageBottomSheet(state).visible,
    close: ui.closeLabelImageBottomSheet,
  },
  BackTranslationBottomSheet: {
    isOpen: (state) => ui.selectBackTranslationBottomSheet(state).visible,
    close: ui.closeBackTranslationBottomSheet,
  },
  LanguageInformationBottomSheetHoc: {
    isOpen: (state) => ui.selectLanguageInformationBottomSheet(state).visible,
    close: ui.closeLanguageInformationBottomSheet,
  },
  LanguageDialectPickerBottomSheetHoc: {
    isOpen: (state) => ui.selectLanguageDialectPickerBottomSheet(state).visible,
    close: ui.closeLanguageDialectPickerBottomSheet,
    getOnCancel: () => getSheetCallbacks("languageDialectPickerBottomSheet").onCancel,
  },
  PlaylistActionsBottomSheet: {
    isOpen: (state) => ui.selectPlaylistActionsBottomSheet(state).visible,
    close: ui.closePlaylistActionsBottomSheet,
  },
  LibraryOptionsBottomSheet: {
    isOpen: (state) => Boolean(state.ui.libraryOptionsSection),
    close: () => ui.setLibraryOptionsSection(undefined),
  },
  CopyPlaylistBottomSheet: {
    isOpen: (state) => ui.selectCopyPlaylistBottomSheet(state).visible,
    close: ui.closeCopyPlaylistBottomSheet,
  },
  SessionCopyBottomSheet: {
    isOpen: (state) => ui.selectSessionCopyBottomSheet(state).visible,
    close: ui.closeSessionCopyBottomSheet,
  },
  SessionActionsBottomSheet: {
    isOpen: (state) => ui.selectSessionActionsBottomSheet(state).visible,
    close: ui.closeSessionActionsBottomSheet,
  },
  UserManagementActionsBottomSheet: {
    isOpen: (state) => ui.selectUserManagementActionsBottomSheet(state).visible,
    close: ui.closeUserManagementActionsBottomSheet,
  },
  InviteUserBottomSheet: {
    isOpen: (state) => ui.selectInviteUserBottomSheet(state).visible,
    close: ui.closeInviteUserBottomSheet,
  },
} satisfies Record<string, GlobalSheet>;

export type GlobalSheetName = keyof typeof table;
export const globalSheets: Record<GlobalSheetName, GlobalSheet> = table;
export const globalSheetNames = Object.keys(globalSheets) as GlobalSheetName[];
