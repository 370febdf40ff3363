// The backend's records. The local server uses the same types.

export type Culture = string; // "en-US"
export type TargetGender = "Masculine" | "Feminine" | "Neutral";
export type IsoDate = string; // "2026-03-05T09:00:00Z"
/** Some backends use numbers, others texts. */
export type Id = number | string;

// ---- content
export interface Language {
  id: number;
  languageCode: Culture; // identifies the language everywhere
  name: string; // in the culture of the request
  nativeName: string;
  localized: boolean; // app texts exist: can be the app language
  hasGender: boolean; // phrases differ by the patient's gender, so it is asked
  machineTranslationLanguageCode?: string; // code used in /translate and the hubs
  numberOfVerifiedPhrases?: number; // shown when present and not 0
  baseLanguageName?: string; // set for a language listed as a form of another one
  capabilities: {
    verifiedPhrases: boolean;
    transcription: boolean;
    machineVoice: boolean;
    machineTranslation: boolean;
    smartSearch: boolean;
  };
  dialects: LanguageDialect[]; // order counts
}
export interface LanguageDialect {
  cultureCode: Culture;
  name?: string;
  nativeName?: string;
  isDefault: boolean;
  hasTranscriptionSupport: boolean;
  hasMachineVoiceSupport: boolean;
}
export interface AppText {
  name: string; // key, exact case
  text: string; // empty counts as missing
  labelId?: number; // only on `doYouUnderstand`: the phrase that asks it
}
export interface PhraseTranslation {
  // one phrase in one language
  id: number; // "label id", the same in every language
  variants: TranslationVariant[]; // empty = not available in this language
  instructionVariants?: { type: TargetGender; text: string }[]; // advice under the phrase
  replies?: number[]; // phrases the patient can answer with
  packages?: string[]; // keys; absent or empty = always visible
  sensitive: boolean; // consent is asked before it is played
  isEvaluationPhrase: boolean;
  supportsLiveTranslateReply: boolean; // offers a reply by voice
}
export interface TranslationVariant {
  type: TargetGender;
  text: string;
  soundChecksum: string; // plain file name, unique per recording
}
export interface ContentGroup {
  id: number;
  type: "Playlist" | "Area" | "Module" | "Branch";
  displayName: string; // empty: never shown
  secondaryText?: string;
  image?: string; // address, or the name of a picture built into the app
  squareImage?: string; // address
  sections: { childGroupIds: number[]; labelIds: number[] }[];
  packages?: string[]; // absent or empty = in every package
}
export interface PublicPackage {
  name: string; // the key; `md-free` and `md-paid` are read as `md`
  displayName?: string;
  sortOrder?: number;
  isDefaultSelected: boolean; // in force until the user chooses; none marked = all
}
type HighlightContentType = "ContentGroup" | "Language" | "Phrases";
export interface ContentHighlight {
  id: number;
  publishDate: IsoDate;
  contentType: HighlightContentType;
  contentGroup?: { id: number; name: string; type: ContentGroup["type"]; imageUrl?: string };
  language?: { id: number; name: string };
  phrases?: { labelId: number; areaIds: number[]; translation: string }[]; // text in the asked culture
  packages?: string[];
}
export interface PlaylistIcon {
  id: Id;
  url: string;
  displayName: string;
}

// ---- account
export type AccountRole =
  | "AppUser"
  | "GlobalAdmin"
  | "PortalAdmin"
  | "CmsAdmin"
  | "UserAdmin"
  | "LiveTranslator";
export interface AuthResult {
  success: boolean; // anything but true = refused
  token?: string;
  refreshToken?: string;
  tokenExpiryDate?: IsoDate;
  roles?: AccountRole[];
  errorFeedbackKey?: ErrorFeedbackKey;
}
export type ErrorFeedbackKey =
  | "UserAlreadyExists"
  | "PasswordTooWeak"
  | "InvalidEmail"
  | "InvalidDeviceKey"
  | "UserNotFound"
  | "IncorrectPassword"
  | "AccountDeactivated"
  | "InvalidVerificationCode"
  | "ExpiredVerificationCode"
  | "EmailAlreadyLinked"
  | "OrganizationSsoRequired";
export interface UserInfo {
  id: string;
  username: string; // sign-in name; of a clinic account the clinic's name
  email?: string; // absent for accounts without an address
  name?: string; // first and last name joined; absent when both are blank
  firstname?: string;
  lastname?: string;
  organization?: string; // free text typed in the profile
  isClinicAccount: boolean; // a clinic's shared login
  isEmailConfirmed: boolean;
  hasPassword: boolean;
  hasPendingInvite: boolean; // a pending invitation to the address exists
  isAccountSetupCompleted: boolean;
  isConsentingToEmailMarketing: boolean;
  isHealthcareProfessional?: boolean; // absent until answered; its mere presence counts
}
export interface OrganizationSsoConfig {
  protocol: string; // "oidc"
  providerKey: string;
  organizationName: string;
  isRegisteredDomain: boolean;
  isEnabled: boolean;
  isForced: boolean; // no password sign-in for this domain
  authParameters: { issuer?: string; clientId?: string; scopes?: string }; // scopes split at commas and blanks
}

// ---- organizations
export type OrganizationSettingName =
  | "SelectedPackageKeys"
  | "LiveTranslateAccuracyThreshold"
  | "BlockLiveTranslatePhrases"
  | "HandsFreeModeEnabled"
  | "DisableSessionLogging"
  | "HideOptInFeatures"
  | "DisableInAppUserManagement"
  | "AllowAccountAdminsToManageUsers"
  | "PortalSelectedPackageKeys";
type OrganizationUserRole = "Owner" | "Admin" | "AppUser" | "ConnectedThroughClinic";
type OrganizationPermission =
  | "AccessLiveTranslate"
  | "ManageClinics"
  | "ManageInterpreterInformation"
  | "ManageSharedAccounts"
  | "LogEvaluationReplies";
interface OrganizationSetting {
  name: OrganizationSettingName;
  value: string;
}
export interface Organization {
  id: Id;
  name?: string; // absent or empty = not named yet
  type: "Personal" | "Team";
  role: OrganizationUserRole; // the caller's
  settings: OrganizationSetting[];
  permissions?: OrganizationPermission[];
  isDeactivated: boolean;
  isManagedManually: boolean;
}
type ClinicUserRole = "Admin" | "AppUser";
export interface Clinic {
  id: Id;
  username: string; // shown name, and sign-in name of the shared account
  organizationId: Id;
  role: ClinicUserRole;
  isDeactivated: boolean;
}
export interface ManagedUser {
  // a user, or an invitation not yet accepted
  id?: string;
  name?: string;
  email: string;
  isInvite?: boolean;
  organizationConnection?: {
    organizationId: Id;
    role: OrganizationUserRole;
    invitationId?: string;
    invitationStatus?: string;
  };
  clinicConnections?: {
    clinicId: Id;
    role: ClinicUserRole;
    invitationId?: string;
    invitationStatus?: string;
  }[];
} // invitationStatus: "Pending" or "Expired" (exact)
export interface InterpreterService {
  id: Id;
  organizationId: Id;
  type: "Planned" | "Urgent" | "Emergency" | "Custom";
  customTypeId?: Id; // absent or "" = none
  name: string;
  description: string;
  websiteUri?: string;
  moreInfoUri?: string;
  contactDetails: { phoneNumber: string; contactHours?: string }[];
}
export interface CustomInterpreterServiceType {
  id: Id;
  organizationId: Id;
  title: string;
  description: string;
  icon: InterpreterService["type"];
}

// ---- forms
export interface FeedbackExtraDetails {
  country: string;
  city: string;
  clinicName: string;
  clinicType: string;
  organizationName: string;
}
export interface FeedbackRequest {
  message: string; // at most 280 characters
  label: string; // what it is about
  userEmail: string;
  originalLanguage?: Culture;
  extraDetails: FeedbackExtraDetails;
}
export interface DemoRequest {
  email: string;
  organizationName: string;
  jobTitle: string;
  country: string;
}

// ---- playlists
export interface Playlist {
  // personal and clinic playlists alike
  id: number;
  name: string; // 1 to 50 characters, blanks count
  labels: number[]; // phrase ids in order
  imageUrl?: string; // icon address; absent = built-in picture
  originalContentGroupId?: number; // source of a copy
}
export interface YourLibraryItem {
  id: Id;
  contentGroupId?: number;
  playlistId?: number;
} // exactly one of the two
