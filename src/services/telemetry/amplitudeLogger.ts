/*
 * Offers the app methods for logging its use, and sends the events to Amplitude, Firebase
 * Analytics and Customer.io. A method builds the parameters and passes them to log, which gives
 * them unchanged to Customer.io, turns them into texts, and sends these to Amplitude and Firebase.
 * Location changes and survey events skip log and go through send to Amplitude alone. The module
 * creates one shared instance as it loads, and its constructor starts Amplitude.
 */
import { storage } from "#/platform/storage";
import { EnvironmentConfig } from "#/services/environment";
import { AmplitudeLogTypes, type PlaylistEvent } from "#/services/telemetry/amplitudeLogTypes";
import { APP_STATE_INSTALL } from "#/services/telemetry/FirebaseCrashlyticsLogger";
import { cutName, FirebaseServices } from "#/services/telemetry/FirebaseServices";
import type {
  Id,
  LoggedPhrase,
  LoggedPlaylistChange,
  LoggedReply,
  LoggedSound,
  Maybe,
} from "#/services/telemetry/loggedUse";
import { trackCustomerIoEvent } from "#/services/telemetry/messaging";
import { outlets, unharmed } from "#/services/telemetry/outlets";
import { loggedRouteParams } from "#/services/telemetry/routeData";

export { AmplitudeLogTypes, PlaylistEvents } from "#/services/telemetry/amplitudeLogTypes";

type LogParameters = Record<string, unknown>;

/**
 * The presence of this key, not its value, shows that the first start was logged. Under another
 * key, existing installations would be logged as new once more.
 */
const INSTALL_KEY = "narvo.kvo.install";

/**
 * String makes "null" and "undefined" of absent values and joins lists with commas, so ["sv-SE",
 * "ar-SA"] becomes "sv-SE,ar-SA". A plain object would become "[object Object]". A value that
 * can't be converted, such as an object without a prototype, throws, and log catches that.
 */
function asTexts(parameters: LogParameters): Record<string, string> {
  return Object.fromEntries(
    Object.entries(parameters).map(([name, value]) => [name, String(value)]),
  );
}

/**
 * Zero and false are kept, so a searchListIndex of 0 is sent as "0". A check for truthiness would
 * turn the first search result into "none".
 */
const orNone = (value: Maybe<Id>): string =>
  value === null || value === undefined || value === "" ? "none" : String(value);
/**
 * Lets 0, false and "" pass, so an id of 0 is still logged, and narrows the type for the code that
 * follows.
 */
const isGiven = <T>(value: Maybe<T>): value is T => value !== null && value !== undefined;

class AmplitudeLogger {
  constructor(key: string) {
    // A constructor can't wait, so events may be handed to the outlet before init has finished.
    void unharmed(() => outlets.amplitude.init(key));
  }

  /** Sends an event to each service in turn. Never fails, and callers don't wait for it. */
  async log(name: string, parameters?: LogParameters): Promise<void> {
    // Comes before the conversion, so that a false stays false and doesn't become the truthy text
    // "false". The name is passed uncut.
    void trackCustomerIoEvent(name, parameters);
    let texts: Record<string, string> | undefined;
    // If one value can't be converted, neither Amplitude nor Firebase gets the event. Customer.io
    // has already been given it.
    try {
      texts = parameters && asTexts(parameters);
    } catch {
      return;
    }
    // Started but not awaited, so a slow answer from Amplitude doesn't hold up Firebase.
    void this.send(name, texts);
    // Only Firebase gets the shortened name, which trackEvent then turns into snake case. The
    // promise of log follows this last service alone, so awaiting it says nothing about the other
    // two.
    await unharmed(() => FirebaseServices.analytics.trackEvent(cutName(name), texts ?? {}));
  }

  /**
   * Values aren't converted here, so callers that skip log keep their numbers and nested objects.
   * Without properties the outlet is called with the name alone, not with a second argument of
   * undefined.
   */
  private send(name: string, properties?: LogParameters): Promise<void> {
    return unharmed(() =>
      properties ? outlets.amplitude.logEvent(name, properties) : outlets.amplitude.logEvent(name),
    );
  }

  /** Logs the first start after an installation. */
  async validateFirstInstall(): Promise<void> {
    await unharmed(async () => {
      // Only null counts as not yet logged. Even an empty stored text ends the method.
      if ((await storage.getItem(INSTALL_KEY)) !== null) return;
      // Stored before the event is logged. If storing fails, nothing is logged and the next start
      // tries again, and an app that ends between the two steps loses the event instead of logging
      // it twice.
      await storage.setItem(INSTALL_KEY, new Date().toString());
      this.logAppState({ appState: APP_STATE_INSTALL });
    });
  }

  // ---- to the product analytics alone, with values as they are
  logLocationChange(fromLocation: string, toLocation: string, routeData?: object | null): void {
    // loggedRouteParams reduces the route's parameters first: of an email and a playlistId of 4,
    // only { playlistId: 4 } is sent. It stays a nested object, which log would have turned into
    // "[object Object]".
    void this.send(AmplitudeLogTypes.LOCATION_CHANGE_LOG, {
      fromLocation,
      toLocation,
      routeData: loggedRouteParams(routeData),
    });
  }
  logSearchSurveyEvent(name: string, base: LogParameters, extra: LogParameters = {}): void {
    // If both hold the same key, the value in extra wins because it is spread last.
    void this.send(name, { ...base, ...extra });
  }

  // ---- phrases, replies, languages and packages
  logTranslation({
    labelId,
    variant,
    sourceCultureCode,
    targetCultureCode,
    contentGroup,
    playlistId,
    locationInfo,
    searchInfo,
    evaluationInstanceId,
  }: LoggedPhrase): void {
    // Absent values are treated in two ways. The fields up to isRecentSearch are in each event,
    // with "none" for a missing value, while the content group, playlist and evaluation keys are
    // left out. isRecentSearch tells "none", no search at all, from "false", a search without that
    // flag.
    void this.log(AmplitudeLogTypes.TRANSLATION_LOG, {
      labelId,
      variant: orNone(variant),
      sourceCultureCode: orNone(sourceCultureCode),
      targetCultureCode: orNone(targetCultureCode),
      tabName: orNone(locationInfo?.tabName),
      location: orNone(locationInfo?.location),
      searchQuery: orNone(searchInfo?.searchQuery),
      searchListIndex: orNone(searchInfo?.searchListIndex),
      isRecentSearch: searchInfo ? Boolean(searchInfo.isRecentSearch) : "none",
      ...(contentGroup && { contentGroupId: contentGroup.id, contentGroupType: contentGroup.type }),
      ...(isGiven(contentGroup?.starred) && { contentGroupStarred: contentGroup.starred }),
      ...(isGiven(playlistId) && { playlistId }),
      ...(isGiven(evaluationInstanceId) && { evaluationInstanceId }),
    });
  }
  logReplyPressed(): void {
    // Without parameters Amplitude gets only the name, and Firebase an empty object.
    void this.log(AmplitudeLogTypes.REPLY_PRESSED);
  }
  logEvaluationReplyPressed({
    isExtendedLoggingPermitted,
    replyLabelId,
    ...question
  }: LoggedReply): void {
    // The rest pattern above has taken replyLabelId out of question, so the spread can't carry it
    // along, and it is sent only if extended logging is permitted. Any other field added to
    // LoggedReply would be logged without a change here.
    void this.log(AmplitudeLogTypes.EVALUATION_REPLY_PRESSED, {
      ...question,
      ...(isExtendedLoggingPermitted && { replyLabelId }),
    });
  }
  logImageSupportShown(
    labelId: number,
    sourceCultureCode: Maybe<string>,
    targetCultureCode: Maybe<string>,
  ): void {
    void this.log(AmplitudeLogTypes.IMAGE_SUPPORT_SHOWN, {
      labelId,
      sourceCultureCode: orNone(sourceCultureCode),
      targetCultureCode: orNone(targetCultureCode),
    });
  }
  logChangedTargetLanguage(targetLanguageCode: string, targetDialectCode?: Maybe<string>): void {
    // A null, missing or empty dialect leaves its key out, so the event doesn't carry the text
    // "undefined".
    void this.log(AmplitudeLogTypes.CHANGED_TARGET_LANGUAGE, {
      targetLanguageCode,
      ...(targetDialectCode && { targetDialectCode }),
    });
  }
  logLanguageSelection(parameters: LogParameters): void {
    // The parameters are passed on as the caller built them. Absent values aren't replaced by
    // "none" but arrive as "null" or "undefined".
    void this.log(AmplitudeLogTypes.LANGUAGE_LOG, parameters);
  }
  logPackageToggle(packageName: string, action: "enabled" | "disabled"): void {
    void this.log(AmplitudeLogTypes.PACKAGE_TOGGLED, { packageName, action });
  }
  logPackageChanged(from: string, to: string): void {
    void this.log(AmplitudeLogTypes.PACKAGE_CHANGED, { from, to });
  }

  // ---- playlists and library
  logPlaylistEvent(
    event: PlaylistEvent,
    playlistId: Id,
    { phraseId, contentGroupId, locationInfo, searchInfo }: LoggedPlaylistChange = {},
  ): void {
    // An id of 0 is kept. If locationInfo or searchInfo is given, both of its keys are sent: a
    // searchInfo with only searchListIndex 0 gives searchQuery "none" and searchListIndex "0".
    // Without the object neither key appears.
    void this.log(AmplitudeLogTypes.PLAYLIST_EVENT, {
      event,
      playlistId,
      ...(isGiven(phraseId) && { phraseId }),
      ...(isGiven(contentGroupId) && { contentGroupId }),
      ...(locationInfo && {
        tabName: orNone(locationInfo.tabName),
        activeScene: orNone(locationInfo.activeScene),
      }),
      ...(searchInfo && {
        searchQuery: orNone(searchInfo.searchQuery),
        searchListIndex: orNone(searchInfo.searchListIndex),
      }),
    });
  }
  logStarredPlaylistAddOrRemove(
    contentGroupId: Id,
    context: "playlistActionBar" | "contextMenu",
    action: "add" | "remove",
  ): void {
    void this.log(AmplitudeLogTypes.STARRED_PLAYLIST, { contentGroupId, context, action });
  }
  logYourPlaylistCustomOrderEnable(enableContext: "contextMenu" | "customizeIcon"): void {
    // Switching the custom order on and saving it share one event name. The key, enableContext
    // here and saveContext below, tells them apart.
    void this.log(AmplitudeLogTypes.YOUR_PLAYLISTS_CUSTOM_ORDER, { enableContext });
  }
  logYourPlaylistCustomOrderSave(saveContext: "playlistIcon" | "saveText"): void {
    void this.log(AmplitudeLogTypes.YOUR_PLAYLISTS_CUSTOM_ORDER, { saveContext });
  }
  /** Only one of the two ids is given. */
  logRecentlyUsedPlaylistPressed(playlistId?: Id, contentGroupId?: Id): void {
    // Both keys are sent, and the missing id becomes a text: a playlistId of 4 alone arrives as
    // "4" and "undefined".
    void this.log(AmplitudeLogTypes.RECENTLY_USED_PLAYLIST_PRESSED, { playlistId, contentGroupId });
  }
  logPlayedPhraseTryTplaylistTutorial(location: string): void {
    void this.log(AmplitudeLogTypes.PLAYED_SOUND_TRY_PLAYLIST_TUTORIAL, { location });
  }
  logCompletedTryPlaylistTutorial(location: string): void {
    void this.log(AmplitudeLogTypes.COMPLETED_TRY_PLAYLIST_TUTORIAL, { location });
  }
  logSkippedTryPlaylistTutorial(location: string): void {
    void this.log(AmplitudeLogTypes.SKIPPED_TRY_PLAYLIST_TUTORIAL, { location });
  }
  logContinueTryPlaylistTutorial(location: string): void {
    void this.log(AmplitudeLogTypes.CONTINUE_TRY_PLAYLIST_TUTORIAL, { location });
  }
  logCompletedFunctionalOnboarding(location: string): void {
    void this.log(AmplitudeLogTypes.COMPLETED_FUNCTIONAL_ONBOARDING, { location });
  }
  logSkippedFunctionalOnboarding(location: string): void {
    void this.log(AmplitudeLogTypes.SKIPPED_FUNCTIONAL_ONBOARDING, { location });
  }

  // ---- account
  logLogIn(method: string): void {
    void this.log(AmplitudeLogTypes.LOGIN, { method });
  }
  logRegister(method: string): void {
    void this.log(AmplitudeLogTypes.REGISTER, { method });
  }
  logSignOut(): void {
    void this.log(AmplitudeLogTypes.SIGN_OUT);
  }
  logChangedPassword(): void {
    void this.log(AmplitudeLogTypes.CHANGED_PASSWORD);
  }
  logCreatedPassword(): void {
    void this.log(AmplitudeLogTypes.CREATED_PASSWORD);
  }
  logResetPassword(): void {
    void this.log(AmplitudeLogTypes.RESET_PASSWORD);
  }
  logDeletedAccount(): void {
    void this.log(AmplitudeLogTypes.DELETED_ACCOUNT);
  }
  logAccountSetupEmailConfirmed(): void {
    void this.log(AmplitudeLogTypes.ACCOUNT_SETUP_EMAIL_CONFIRMED);
  }
  logAccountSetupEmailChanged(): void {
    void this.log(AmplitudeLogTypes.ACCOUNT_SETUP_EMAIL_CHANGED);
  }
  logAccountSetupUserInfoCompleted(): void {
    void this.log(AmplitudeLogTypes.ACCOUNT_SETUP_USER_INFO_COMPLETED);
  }
  logAccountSetupMarketingConsent(consented: boolean): void {
    // A refusal is logged as well, as the text "false".
    void this.log(AmplitudeLogTypes.ACCOUNT_SETUP_MARKETING_CONSENT, { consented });
  }
  logAccountSetupCompleted(): void {
    void this.log(AmplitudeLogTypes.ACCOUNT_SETUP_COMPLETED);
  }
  logTCAccept(dateAccepted: string): void {
    void this.log(AmplitudeLogTypes.TC_ACCEPT_LOG, { dateAccepted });
  }
  logPortalUserLoginWithoutAnyValidOrganization(): void {
    void this.log(AmplitudeLogTypes.PORTAL_USER_LOGIN_WITHOUT_ANY_VALID_ORG);
  }

  // ---- live translate
  logLiveTranslateVerifiedPhrase(
    labelId: number,
    sourceCultureCode: string,
    targetCultureCode: string,
  ): void {
    // The codes are required here and go without orNone, so an empty one would arrive as "" and
    // not as "none".
    void this.log(AmplitudeLogTypes.LIVE_TRANSLATE_VERIFIED_PHRASE, {
      labelId,
      sourceCultureCode,
      targetCultureCode,
    });
  }
  logLiveTranslateSoundPlayed(played: LoggedSound): void {
    // Copies all fields of played, so a field added to LoggedSound is logged too.
    void this.log(AmplitudeLogTypes.LIVE_TRANSLATE_SOUND_PLAYED, { ...played });
  }
  logLiveTranslateDemoRequestSubmitted(): void {
    void this.log(AmplitudeLogTypes.LIVE_TRANSLATE_DEMO_REQUEST_SUBMITTED);
  }

  // ---- session log
  logSessionLogExport(
    mode: "bilingual" | "hcpOnly" | "patientOnly",
    languages?: { userLanguage?: string; targetLanguages?: string[] },
  ): void {
    // Several target languages arrive as one text joined by commas. Without languages both fields
    // arrive as "undefined".
    void this.log(AmplitudeLogTypes.SESSION_LOG_EXPORTED, {
      mode,
      userLanguage: languages?.userLanguage,
      targetLanguages: languages?.targetLanguages,
    });
  }
  logSessionLogCleared(): void {
    void this.log(AmplitudeLogTypes.SESSION_LOG_CLEARED);
  }
  logSessionLogSettingChanged(setting: string, value: boolean | string): void {
    // A switch that is turned off arrives as "false", so in the services it looks the same as a
    // setting whose value is that text.
    void this.log(AmplitudeLogTypes.SESSION_LOG_SETTING_CHANGED, { setting, value });
  }
  logSessionLogActionsOpened(): void {
    void this.log(AmplitudeLogTypes.SESSION_LOG_ACTIONS_OPENED);
  }
  logSessionLogActionSelected(action: "copy" | "save" | "clear"): void {
    void this.log(AmplitudeLogTypes.SESSION_LOG_ACTION_SELECTED, { action });
  }
  logSessionLogSavedSessionAction(action: "copy" | "delete"): void {
    void this.log(AmplitudeLogTypes.SESSION_LOG_SAVED_SESSION_ACTION, { action });
  }

  // ---- app
  logAppState(parameters: { appState: string }): void {
    // validateFirstInstall also comes through here, with "install" as the state.
    void this.log(AmplitudeLogTypes.APP_STATE_LOG, parameters);
  }
  logLocaleChange(parameters: { fromLocale: string; toLocale: string }): void {
    void this.log(AmplitudeLogTypes.LOCALE_CHANGE_LOG, parameters);
  }
  logAppShare(action: "shared" | "dismissed share popup", activityType?: Maybe<string>): void {
    // activityType has no default, so a missing one arrives as "null" or "undefined".
    void this.log(AmplitudeLogTypes.APP_SHARE_LOG, { action, activityType });
  }
  logFeedbackProvidedEvent(
    feedbackType: string,
    userEnteredEmail: boolean,
    userEnteredAnyClinicDetails: boolean,
  ): void {
    // Only whether an email or clinic details were entered is logged, not what they were.
    void this.log(AmplitudeLogTypes.FEEDBACK_PROVIDED, {
      feedbackType,
      userEnteredEmail,
      userEnteredAnyClinicDetails,
    });
  }
}

/**
 * The key is read when this module is first imported, so EnvironmentConfig must have its value by
 * then.
 */
export const amplitudeLogger = new AmplitudeLogger(EnvironmentConfig.AMPLITUDE_KEY);
