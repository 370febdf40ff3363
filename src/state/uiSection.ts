import { createAction, createSlice, type Draft, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { Language } from "#/services/records";
import { signOut } from "#/state/signOut";
import { keepCallbacks, type SheetCallbacks } from "./sheetCallbacks";
import {
  closedSheets,
  closedViewer,
  type CopyPlaylistSheet,
  type FullscreenViewerState,
  type LibraryManagement,
  type LibraryOptionsSection,
  type NewPhrasesViewMode,
  type OpenFullscreenViewer,
  type PendingPlaylistIconSelection,
  type PlaylistToCopy,
  type SearchSurvey,
  type SearchSurveyThumb,
  type SheetPayloads,
  type Sheets,
} from "./sheets";

interface UiState extends Sheets {
  pendingYourLibraryRequests: number;
  currentDownloadLanguage?: Language;
  searchSurvey: SearchSurvey;
  libraryManagement: LibraryManagement;
  showLoadingOverlay: boolean;
  appFinishedLoading: boolean;
  showPlaylistAndAreaPicker: boolean;
  closeTargetLanguageOnDetectLanguageSelection: boolean;
  newPhrasesViewMode: NewPhrasesViewMode;
  pendingPlaylistIconSelection?: PendingPlaylistIconSelection;
  fullscreenViewer: FullscreenViewerState;
  libraryOptionsSection?: LibraryOptionsSection;
}

const initialState: UiState = {
  pendingYourLibraryRequests: 0,
  currentDownloadLanguage: undefined,
  searchSurvey: { visible: false, chosenThumb: undefined },
  libraryManagement: { sortingYourLibraryActive: false, sortingClinicPlaylistsActive: false },
  showLoadingOverlay: false,
  appFinishedLoading: false,
  showPlaylistAndAreaPicker: false,
  closeTargetLanguageOnDetectLanguageSelection: false,
  newPhrasesViewMode: "simple",
  pendingPlaylistIconSelection: undefined,
  fullscreenViewer: closedViewer,
  ...closedSheets,
};

/** An action's handler that stores the payload in one field. */
function store<Field extends keyof UiState>(field: Field) {
  return (state: Draft<UiState>, { payload }: PayloadAction<UiState[Field]>) => {
    (state as UiState)[field] = payload;
  };
}

/** Creates the handler that opens a sheet. It stores only the named fields of the payload. */
function open<Sheet extends keyof Sheets>(
  sheet: Sheet,
  fields: (keyof NonNullable<SheetPayloads[Sheet]>)[],
) {
  return (state: Draft<UiState>, { payload }: PayloadAction<SheetPayloads[Sheet]>) => {
    const picked = Object.fromEntries(fields.map((field) => [field, payload?.[field as never]]));
    (state as UiState)[sheet] = { ...picked, visible: true } as unknown as UiState[Sheet];
  };
}

/** The same for a sheet with callbacks. */
function openAndTell<Sheet extends keyof SheetCallbacks>(
  sheet: Sheet,
  fields: (keyof SheetPayloads[Sheet])[],
  callbacks: (keyof SheetCallbacks[Sheet])[],
) {
  return {
    prepare: (given: SheetPayloads[Sheet] & SheetCallbacks[Sheet]) => ({
      payload: keepCallbacks<Sheet, SheetPayloads[Sheet]>(sheet, callbacks, given),
    }),
    reducer: open(sheet, fields as never),
  };
}

function close<Sheet extends keyof Sheets>(sheet: Sheet) {
  return (state: Draft<UiState>) => {
    (state as UiState)[sheet] = closedSheets[sheet] as UiState[Sheet];
  };
}

// An action of the account section, which this lower floor can't import.
const libraryFetchStarted = createAction("account/fetchYourLibraryItems");
const libraryFetchEnded = createAction("account/fetchYourLibraryItemsFinished");

const uiSection = createSlice({
  name: "ui",
  initialState,
  reducers: {
    setSearchSurvey(
      state,
      { payload }: PayloadAction<{ show: boolean; thumb?: SearchSurveyThumb }>,
    ) {
      state.searchSurvey = { visible: payload.show, chosenThumb: payload.thumb };
    },
    setLibraryManagement(state, { payload }: PayloadAction<Partial<LibraryManagement>>) {
      Object.assign(state.libraryManagement, payload);
    },
    setLibraryOptionsSection: store("libraryOptionsSection"),
    setCurrentDownloadLanguage: store("currentDownloadLanguage"),
    setShowLoadingOverlay: store("showLoadingOverlay"),
    setAppFinishedLoading(state) {
      state.appFinishedLoading = true;
    },
    setShowPlaylistAndAreaPicker: store("showPlaylistAndAreaPicker"),
    setCloseTargetLanguageOnDetectLanguageSelection: store(
      "closeTargetLanguageOnDetectLanguageSelection",
    ),
    setNewPhrasesViewMode: store("newPhrasesViewMode"),
    setPendingPlaylistIconSelection(
      state,
      { payload }: PayloadAction<PendingPlaylistIconSelection>,
    ) {
      state.pendingPlaylistIconSelection = payload;
    },
    clearPendingPlaylistIconSelection(state) {
      state.pendingPlaylistIconSelection = undefined;
    },

    openFullscreenViewer(state, { payload }: PayloadAction<OpenFullscreenViewer>) {
      state.fullscreenViewer = { ...closedViewer, ...payload, visible: true };
    },
    setFullscreenViewerTab(state, { payload }: PayloadAction<FullscreenViewerState["activeTab"]>) {
      state.fullscreenViewer.activeTab = payload;
    },
    setFullscreenViewerPlaybackAvailability(
      { fullscreenViewer },
      { payload }: PayloadAction<boolean>,
    ) {
      fullscreenViewer.hasPlaybackControl = payload;
      if (payload) return;
      fullscreenViewer.isPlaybackLoading = false;
      fullscreenViewer.isPlaybackActive = false;
    },
    setFullscreenViewerPlaybackLoading(state, { payload }: PayloadAction<boolean>) {
      state.fullscreenViewer.isPlaybackLoading = payload;
    },
    setFullscreenViewerPlaybackState(state, { payload }: PayloadAction<boolean>) {
      state.fullscreenViewer.isPlaybackActive = payload;
    },
    closeFullscreenViewer(state) {
      state.fullscreenViewer = closedViewer;
    },

    openGenderPickerBottomSheet: openAndTell(
      "genderPickerBottomSheet",
      ["languageToChange", "newLanguageCode"],
      ["onLanguageChanged", "onCancel"],
    ),
    closeGenderPickerBottomSheet: close("genderPickerBottomSheet"),
    openAddToPlaylistBottomSheet: open("addToPlaylistBottomSheet", ["phraseId", "logParams"]),
    closeAddToPlaylistBottomSheet: close("addToPlaylistBottomSheet"),
    openAddNewPlaylistBottomSheet(
      state,
      { payload }: PayloadAction<SheetPayloads["addNewPlaylistBottomSheet"]>,
    ) {
      state.addNewPlaylistBottomSheet = {
        visible: true,
        phraseId: payload?.phraseId,
        chooseDestination: payload?.chooseDestination,
        isClinicPlaylist: payload?.isClinicPlaylist ?? false,
      };
    },
    closeAddNewPlaylistBottomSheet: close("addNewPlaylistBottomSheet"),
    openLabelImageBottomSheet(state, { payload }: PayloadAction<number>) {
      state.labelImageBottomSheet = { visible: true, phraseId: payload };
    },
    closeLabelImageBottomSheet: close("labelImageBottomSheet"),
    openBackTranslationBottomSheet: open("backTranslationBottomSheet", [
      "sourceTranslation",
      "targetTranslation",
      "sourceLanguage",
      "targetLanguage",
      "sourceRole",
    ]),
    closeBackTranslationBottomSheet: close("backTranslationBottomSheet"),
    openLanguageInformationBottomSheet(state, { payload }: PayloadAction<Language>) {
      state.languageInformationBottomSheet = { visible: true, language: payload };
    },
    closeLanguageInformationBottomSheet: close("languageInformationBottomSheet"),
    openPlaylistActionsBottomSheet: open("playlistActionsBottomSheet", [
      "playlistId",
      "isClinicPlaylist",
      "playlistToCopy",
      "contentGroupPlaylistId",
      "accessedFromYourLibrarySection",
      "accessedFromWithinPlaylist",
      "accessCustomizeOrder",
    ]),
    closePlaylistActionsBottomSheet: close("playlistActionsBottomSheet"),
    openCopyPlaylistBottomSheet(state, { payload }: PayloadAction<PlaylistToCopy>) {
      state.copyPlaylistBottomSheet = {
        visible: true,
        playlistToCopy: payload,
      } satisfies CopyPlaylistSheet;
    },
    closeCopyPlaylistBottomSheet: close("copyPlaylistBottomSheet"),
    openLanguageDialectPickerBottomSheet: openAndTell(
      "languageDialectPickerBottomSheet",
      ["language", "languageToChange"],
      ["onLanguageChanged", "onCancel"],
    ),
    closeLanguageDialectPickerBottomSheet: close("languageDialectPickerBottomSheet"),
    openSessionCopyBottomSheet: open("sessionCopyBottomSheet", ["sessionId"]),
    closeSessionCopyBottomSheet: close("sessionCopyBottomSheet"),
    openSessionActionsBottomSheet: open("sessionActionsBottomSheet", ["groupTitle", "sessionId"]),
    closeSessionActionsBottomSheet: close("sessionActionsBottomSheet"),
    openUserManagementActionsBottomSheet: openAndTell(
      "userManagementActionsBottomSheet",
      ["action", "clinicId", "user"],
      ["onActionPress", "onResendPress"],
    ),
    closeUserManagementActionsBottomSheet: close("userManagementActionsBottomSheet"),
    openInviteUserBottomSheet: openAndTell("inviteUserBottomSheet", ["clinicName"], ["onInvite"]),
    closeInviteUserBottomSheet: close("inviteUserBottomSheet"),
  },
  extraReducers: (builder) => {
    builder
      .addCase(libraryFetchStarted, (state) => {
        state.pendingYourLibraryRequests += 1;
      })
      .addCase(libraryFetchEnded, (state) => {
        state.pendingYourLibraryRequests = Math.max(0, state.pendingYourLibraryRequests - 1);
      })
      // Closes all sheets, which may show names of patients and colleagues to the next user.
      .addCase(signOut, (state) => ({
        ...initialState,
        appFinishedLoading: state.appFinishedLoading,
        showLoadingOverlay: state.showLoadingOverlay,
        pendingYourLibraryRequests: state.pendingYourLibraryRequests,
        currentDownloadLanguage: state.currentDownloadLanguage,
      }));
  },
});

export const {
  setSearchSurvey,
  setLibraryManagement,
  setLibraryOptionsSection,
  setCurrentDownloadLanguage,
  setShowLoadingOverlay,
  setAppFinishedLoading,
  setShowPlaylistAndAreaPicker,
  setCloseTargetLanguageOnDetectLanguageSelection,
  setNewPhrasesViewMode,
  setPendingPlaylistIconSelection,
  clearPendingPlaylistIconSelection,
  openFullscreenViewer,
  setFullscreenViewerTab,
  setFullscreenViewerPlaybackAvailability,
  setFullscreenViewerPlaybackLoading,
  setFullscreenViewerPlaybackState,
  closeFullscreenViewer,
  openGenderPickerBottomSheet,
  closeGenderPickerBottomSheet,
  openAddToPlaylistBottomSheet,
  closeAddToPlaylistBottomSheet,
  openAddNewPlaylistBottomSheet,
  closeAddNewPlaylistBottomSheet,
  openLabelImageBottomSheet,
  closeLabelImageBottomSheet,
  openBackTranslationBottomSheet,
  closeBackTranslationBottomSheet,
  openLanguageInformationBottomSheet,
  closeLanguageInformationBottomSheet,
  openPlaylistActionsBottomSheet,
  closePlaylistActionsBottomSheet,
  openCopyPlaylistBottomSheet,
  closeCopyPlaylistBottomSheet,
  openLanguageDialectPickerBottomSheet,
  closeLanguageDialectPickerBottomSheet,
  openSessionCopyBottomSheet,
  closeSessionCopyBottomSheet,
  openSessionActionsBottomSheet,
  closeSessionActionsBottomSheet,
  openUserManagementActionsBottomSheet,
  closeUserManagementActionsBottomSheet,
  openInviteUserBottomSheet,
  closeInviteUserBottomSheet,
} = uiSection.actions;
export const uiReducer = uiSection.reducer;

export const selectSearchSurvey = (state: RootState) => state.ui.searchSurvey;
export const selectLibraryManagement = (state: RootState) => state.ui.libraryManagement;
export const selectNewPhrasesViewMode = (state: RootState) => state.ui.newPhrasesViewMode;
export const selectCloseTargetLanguageOnDetectLanguageSelection = (state: RootState) =>
  state.ui.closeTargetLanguageOnDetectLanguageSelection;
export const selectPendingPlaylistIconSelection = (state: RootState) =>
  state.ui.pendingPlaylistIconSelection;
export const selectFullScreenViewer = (state: RootState) => state.ui.fullscreenViewer;
export const selectGenderPickerBottomSheet = (state: RootState) => state.ui.genderPickerBottomSheet;
export const selectAddToPlaylistBottomSheet = (state: RootState) =>
  state.ui.addToPlaylistBottomSheet;
export const selectAddNewPlaylistBottomSheet = (state: RootState) =>
  state.ui.addNewPlaylistBottomSheet;
export const selectLabelImageBottomSheet = (state: RootState) => state.ui.labelImageBottomSheet;
export const selectBackTranslationBottomSheet = (state: RootState) =>
  state.ui.backTranslationBottomSheet;
export const selectLanguageInformationBottomSheet = (state: RootState) =>
  state.ui.languageInformationBottomSheet;
export const selectPlaylistActionsBottomSheet = (state: RootState) =>
  state.ui.playlistActionsBottomSheet;
export const selectCopyPlaylistBottomSheet = (state: RootState) => state.ui.copyPlaylistBottomSheet;
export const selectLanguageDialectPickerBottomSheet = (state: RootState) =>
  state.ui.languageDialectPickerBottomSheet;
export const selectSessionCopyBottomSheet = (state: RootState) => state.ui.sessionCopyBottomSheet;
export const selectSessionActionsBottomSheet = (state: RootState) =>
  state.ui.sessionActionsBottomSheet;
export const selectUserManagementActionsBottomSheet = (state: RootState) =>
  state.ui.userManagementActionsBottomSheet;
export const selectInviteUserBottomSheet = (state: RootState) => state.ui.inviteUserBottomSheet;

declare module "#/state/RootState" {
  interface RootState {
    ui: ReturnType<typeof uiReducer>;
  }
}
