import { EnvironmentConfig } from "#/services/environment";
import type { Culture, TargetGender } from "#/services/records";

type Id = number | string;
type Packages = readonly string[] | null;

/** Browsers resolve "." and ".." even when encoded, which would send the request to another endpoint. */
function segment(value: Id): string {
  const text = String(value);
  if (text === "." || text === "..")
    throw new RangeError("A dot segment can't be part of an address.");
  return encodeURIComponent(text);
}

/** Fills the placeholders of a path, each value encoded as one segment. */
function api(parts: TemplateStringsArray, ...values: Id[]): string {
  const path = parts.reduce((text, part, index) => text + segment(values[index - 1] ?? "") + part);
  return `${EnvironmentConfig.API_BASE_URL}/api/${path}`;
}

function buildPackagesQuery(packages?: Packages): string {
  const keys = (packages ?? []).filter((key) => key);
  return keys.length === 0 ? "" : `packages=${keys.map(encodeURIComponent).join(",")}`;
}

/** Builds the query of an address. Leaves out parameters without a value. */
function query(...parts: (string | [name: string, value: string | null | undefined])[]): string {
  const present = parts
    .map((part) =>
      typeof part === "string" ? part : part[1] ? `${part[0]}=${encodeURIComponent(part[1])}` : "",
    )
    .filter((part) => part);
  return present.length === 0 ? "" : `?${present.join("&")}`;
}

const APPLICATION = "applicationName=app";

/** All addresses of the backend, in the backend's upper and lower case. */
export const ApiEndpoints = {
  // content and languages
  getPhrases: (cultureCode: Culture, packages?: Packages) =>
    api`phrase/app` +
    query(`cultureCode=${encodeURIComponent(cultureCode)}`, buildPackagesQuery(packages)),
  getPhraseImages: (packages?: Packages) =>
    api`phrase/images` + query(buildPackagesQuery(packages)),
  getPublicPackage: (cultureCode?: Culture | null) =>
    api`package/public` + query(["cultureCode", cultureCode]),
  getContentGroups: (cultureCode: Culture, packages?: Packages, countryCode?: string | null) =>
    api`contentgroup/app` +
    query(
      `cultureCode=${encodeURIComponent(cultureCode)}`,
      APPLICATION,
      buildPackagesQuery(packages),
      ["countryCode", countryCode],
    ),
  getContentEntryPoint: (key: string, packages?: Packages) =>
    api`contententrypoint/app` +
    query(`key=${encodeURIComponent(key)}`, APPLICATION, buildPackagesQuery(packages)),
  getContentHighlights: (
    cultureCode: Culture,
    { startDate, endDate }: { startDate?: string; endDate?: string },
    packages?: Packages,
  ) =>
    api`contenthighlight/app` +
    query(
      `cultureCode=${encodeURIComponent(cultureCode)}`,
      "highlightType=NewContent",
      APPLICATION,
      ["startDate", startDate],
      ["endDate", endDate],
      buildPackagesQuery(packages),
    ),
  getLanguages: (culture: Culture) => api`Language/list/${culture}` + query(APPLICATION),
  getAppTexts: (culture: Culture) => api`AppText/${culture}`,
  getLabelSound: (labelId: Id, locale: Culture, preferredVariant: TargetGender) =>
    api`label/${labelId}/${locale}/sound` + query(["preferredVariant", preferredVariant]),
  translationEvent: (labelId: Id) => api`Label/${labelId}/translation/event`,
  getIcons: () => api`icon/app`,

  // device
  device: () => api`Device`,
  getDevice: (uniqueId: string) => api`Device/${uniqueId}`,
  transferDevicePlaylists: (oldUniqueId: string, newUniqueId: string) =>
    api`Device/${oldUniqueId}/playlist-transfer` + query(["newUniqueId", newUniqueId]),

  // sign-in and account
  login: () => api`Account/Login`,
  logout: () => api`Account/Logout`,
  refresh: () => api`account/refresh`,
  register: () => api`account/register`,
  validateSSOToken: () => api`account/validate-sso-token`,
  discoverOrganizationSso: () => api`account/organization-sso/discover`,
  authenticateOrganizationSso: () => api`account/organization-sso/authenticate`,
  sendVerificationCode: () => api`account/verification-code`,
  verifyCode: () => api`account/verification-code/verify`,
  resendCode: () => api`account/verification-code/resend`,
  emailConfirm: () => api`account/confirm-email`,
  acceptUserInvites: () => api`account/accept-invites`,
  resetPassword: () => api`account/password-reset/app`,
  changeUserPassword: () => api`account/changePassword`,
  setAccountSetupCompleted: () => api`account/setup-completed`,
  setEmailMarketingConsent: () => api`account/email-marketing-consent`,
  userFeatureFlags: () => api`account/feature-flags`,
  deleteAccount: () => api`account`,

  // user, settings and library
  userInfo: () => api`User/info`,
  updateEmailByCode: () => api`user/email`,
  checkIfUsernameIsAvailable: (username: string) =>
    api`user/is-username-available` + query(`username=${encodeURIComponent(username)}`),
  getUserSettings: () => api`user/settings`,
  setUserSetting: () => api`user/settings`,
  removeUserSetting: (key: string) =>
    api`user/settings` + query(`settingsKey=${encodeURIComponent(key)}`),
  organizations: (includePersonal: boolean) =>
    api`user/organizations` +
    query(`includePersonalOrganizations=${includePersonal}`, "includeOrganizationPermissions=true"),
  clinics: () => api`User/clinics`,
  yourLibrary: () => api`user/library`,
  reorderYourLibrary: () => api`user/library/reorder`,
  removeYourLibraryItem: (itemId: Id) => api`user/library/${itemId}`,

  // organizations, clinics and invitations
  organizationUsers: (organizationId: Id) => api`organization/${organizationId}/users`,
  completeOrganization: (organizationId: Id) =>
    api`organization/${organizationId}/complete-organization`,
  getInterpreterServices: (organizationId: Id) =>
    api`organization/${organizationId}/interpreter-service`,
  getCustomInterpreterServiceTypes: (organizationId: Id) =>
    api`organization/${organizationId}/custom-interpreter-service-type`,
  invite: (inviteId?: Id | null) => (inviteId ? api`invite/${inviteId}` : api`invite`),
  resendInvite: (inviteId: Id) => api`invite/${inviteId}/resend`,
  clinicUser: (clinicId: Id, userId: Id) => api`clinic/${clinicId}/user/${userId}`,

  // playlists
  playlists: (playlistId?: Id | null) => (playlistId ? api`Playlist/${playlistId}` : api`Playlist`),
  addPlaylistLabels: (playlistId: Id) => api`Playlist/${playlistId}/labels`,
  removePlaylistLabels: (playlistId: Id) => api`Playlist/${playlistId}/labels`,
  addIconToPlaylist: (playlistId: Id, iconId: Id) => api`playlist/${playlistId}/icon/${iconId}`,
  clinicPlaylists: (clinicId: Id) => api`Playlist/clinic/${clinicId}`,
  clinicPlaylist: (clinicId: Id, playlistId?: Id | null) =>
    playlistId ? api`clinic/${clinicId}/playlist/${playlistId}` : api`clinic/${clinicId}/playlist`,
  clinicPlaylistContent: (clinicId: Id, playlistId: Id) =>
    api`clinic/${clinicId}/playlist/${playlistId}/content`,
  clinicPlaylistLabels: (clinicId: Id, playlistId: Id) =>
    api`clinic/${clinicId}/playlist/${playlistId}/labels`,
  clinicPlaylistOrder: (clinicId: Id) => api`clinic/${clinicId}/playlist/order`,
  addIconToClinicPlaylist: (clinicId: Id, playlistId: Id, iconId: Id) =>
    api`clinic/${clinicId}/playlist/${playlistId}/icon/${iconId}`,

  // speech, translation and language detection
  liveTranslation: (includeAccuracyScore = false, includeAudio = false) =>
    api`live-translation/translate` +
    query(`includeAccuracyScore=${includeAccuracyScore}`, `includeAudio=${includeAudio}`),
  getExactPhraseMatch: () => api`live-translation/get-exact-matching-phrases`,
  textToSpeech: () => api`live-translation/text-to-speech`,
  streamingTextToSpeech: () => api`live-translation/text-to-speech-stream`,
  speechToText: () => api`live-translation/speech-to-text`,
  detectLanguage: () => api`language-detection/audio`,

  // forms and search
  feedback: () => api`Feedback`,
  requestLiveTranslateDemo: () => api`form/lt-demo`,
  search: (text: string, languageCode: Culture, useVersion2: boolean) =>
    (useVersion2 ? EnvironmentConfig.SEARCH_API_V2_URL : EnvironmentConfig.SEARCH_API_URL) +
    query(`s=${encodeURIComponent(text)}`, `lang=${encodeURIComponent(languageCode)}`),
};
