import type { Culture, Id, Language, ManagedUser, PlaylistIcon } from "#/services/records";
import { DEFAULT_LIVE_TRANSLATE_ROLE, type LiveTranslateRole } from "./LiveTranslateRole";

export const LanguageToChange = {
  User: "user",
  Target: "target",
  LiveTranslateUser: "liveTranslateUser",
} as const;
export type LanguageToChange = (typeof LanguageToChange)[keyof typeof LanguageToChange];

export type SearchSurveyThumb = "positive" | "negative";
export type LibraryOptionsSection = "library" | "clinic" | "personal";
export type NewPhrasesViewMode = "simple" | "grouped";

export interface SearchSurvey {
  visible: boolean;
  chosenThumb?: SearchSurveyThumb;
}
export interface LibraryManagement {
  sortingYourLibraryActive: boolean;
  sortingClinicPlaylistsActive: boolean;
}
export interface PendingPlaylistIconSelection {
  playlistId: number;
  icon: PlaylistIcon;
}
export interface PlaylistToCopy {
  name: string;
  labelsIds: number[];
  originalContentGroupId?: number;
}
/** Tells analytics from which list a phrase was added to a playlist. */
export interface AddToPlaylistLogParams {
  contentGroupId?: number;
  playlistId?: number;
  searchQuery?: string;
  searchIndex?: number;
}
export type UserManagementAction =
  | { type: "cancelInvitation"; invitationId: string }
  | { type: "removeUser"; userId: string };

export interface FullscreenViewerState {
  visible: boolean;
  activeTab: "translation" | "image";
  translationText?: string;
  /** Culture of the translation. */
  translationLanguage?: string;
  /** The phrase whose picture can be shown instead of the text. */
  phraseId?: number;
  hasPlaybackControl: boolean;
  isPlaybackLoading: boolean;
  isPlaybackActive: boolean;
}
export type OpenFullscreenViewer = Omit<
  FullscreenViewerState,
  "visible" | "hasPlaybackControl" | "isPlaybackLoading" | "isPlaybackActive"
>;

export const closedViewer: FullscreenViewerState = {
  visible: false,
  activeTab: "translation",
  translationText: undefined,
  translationLanguage: undefined,
  phraseId: undefined,
  hasPlaybackControl: false,
  isPlaybackLoading: false,
  isPlaybackActive: false,
};

/** The arguments for opening each sheet. */
export interface SheetPayloads {
  genderPickerBottomSheet: {
    languageToChange: LanguageToChange;
    newLanguageCode: Culture;
  };
  addToPlaylistBottomSheet: { phraseId: number; logParams?: AddToPlaylistLogParams };
  addNewPlaylistBottomSheet:
    | { phraseId?: number; chooseDestination?: boolean; isClinicPlaylist?: boolean }
    | undefined;
  backTranslationBottomSheet: {
    sourceTranslation: string;
    targetTranslation: string;
    sourceLanguage?: Language;
    targetLanguage?: Language;
    sourceRole: LiveTranslateRole;
  };
  playlistActionsBottomSheet: {
    playlistId?: number;
    isClinicPlaylist?: boolean;
    playlistToCopy?: PlaylistToCopy;
    contentGroupPlaylistId?: number;
    accessedFromYourLibrarySection?: boolean;
    accessedFromWithinPlaylist?: boolean;
    accessCustomizeOrder?: boolean;
  };
  languageDialectPickerBottomSheet: { language: Language; languageToChange: LanguageToChange };
  sessionCopyBottomSheet: { sessionId: string };
  sessionActionsBottomSheet: { groupTitle?: string; sessionId?: string } | undefined;
  userManagementActionsBottomSheet: {
    action?: UserManagementAction;
    clinicId?: Id;
    user?: ManagedUser;
  };
  inviteUserBottomSheet: { clinicName?: string };
  labelImageBottomSheet: { phraseId: number };
  languageInformationBottomSheet: { language: Language };
  copyPlaylistBottomSheet: { playlistToCopy: PlaylistToCopy };
}

type Sheet<Payload, Always extends keyof Payload = never> = { visible: boolean } & Pick<
  Payload,
  Always
> &
  Partial<Omit<Payload, Always>>;

export type CopyPlaylistSheet = Sheet<SheetPayloads["copyPlaylistBottomSheet"]>;

/** The state of the sheets that any screen can open. */
export interface Sheets {
  genderPickerBottomSheet: Sheet<SheetPayloads["genderPickerBottomSheet"]>;
  addToPlaylistBottomSheet: Sheet<SheetPayloads["addToPlaylistBottomSheet"]>;
  addNewPlaylistBottomSheet: {
    visible: boolean;
    phraseId?: number;
    chooseDestination?: boolean;
    isClinicPlaylist: boolean;
  };
  labelImageBottomSheet: Sheet<SheetPayloads["labelImageBottomSheet"]>;
  backTranslationBottomSheet: Sheet<
    SheetPayloads["backTranslationBottomSheet"],
    "sourceTranslation" | "targetTranslation" | "sourceRole"
  >;
  languageInformationBottomSheet: Sheet<SheetPayloads["languageInformationBottomSheet"]>;
  playlistActionsBottomSheet: Sheet<SheetPayloads["playlistActionsBottomSheet"]>;
  copyPlaylistBottomSheet: CopyPlaylistSheet;
  languageDialectPickerBottomSheet: Sheet<SheetPayloads["languageDialectPickerBottomSheet"]>;
  sessionCopyBottomSheet: Sheet<SheetPayloads["sessionCopyBottomSheet"]>;
  sessionActionsBottomSheet: { visible: boolean; groupTitle?: string; sessionId?: string };
  userManagementActionsBottomSheet: Sheet<SheetPayloads["userManagementActionsBottomSheet"]>;
  inviteUserBottomSheet: Sheet<SheetPayloads["inviteUserBottomSheet"]>;
}

export const closedSheets: Sheets = {
  genderPickerBottomSheet: {
    visible: false,
    languageToChange: undefined,
    newLanguageCode: undefined,
  },
  addToPlaylistBottomSheet: { visible: false, phraseId: undefined, logParams: undefined },
  addNewPlaylistBottomSheet: { visible: false, phraseId: undefined, isClinicPlaylist: false },
  labelImageBottomSheet: { visible: false, phraseId: undefined },
  backTranslationBottomSheet: {
    visible: false,
    sourceTranslation: "",
    targetTranslation: "",
    sourceLanguage: undefined,
    targetLanguage: undefined,
    sourceRole: DEFAULT_LIVE_TRANSLATE_ROLE,
  },
  languageInformationBottomSheet: { visible: false, language: undefined },
  playlistActionsBottomSheet: { visible: false, accessCustomizeOrder: false },
  copyPlaylistBottomSheet: { visible: false, playlistToCopy: undefined },
  languageDialectPickerBottomSheet: {
    visible: false,
    language: undefined,
    languageToChange: undefined,
  },
  sessionCopyBottomSheet: { visible: false, sessionId: undefined },
  sessionActionsBottomSheet: { visible: false, groupTitle: undefined, sessionId: undefined },
  userManagementActionsBottomSheet: {
    visible: false,
    action: undefined,
    clinicId: undefined,
    user: undefined,
  },
  inviteUserBottomSheet: { visible: false, clinicName: undefined },
};
