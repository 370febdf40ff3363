/*
 * Turns failures and a few plain events into Crashlytics reports and analytics events. A failure
 * method first hands its context to report, which sets the attributes, writes a log line and
 * records an error if there is one, and then calls trackEvent with much the same facts. Both go
 * through unharmed and aren't awaited, so callers neither wait nor get a result.
 */
import { outlets, unharmed } from "#/services/telemetry/outlets";

/** Names under which crash reports are mirrored as analytics events. */
const FirebaseCrashlyticsEvent = {
  API_CALL: "API_CALL",
  APP_RATING: "APP_RATING",
  SOUND_DOWNLOAD_FAILED: "SOUND_DOWNLOAD_FAILED",
  LANGUAGE_DOWNLOAD_FAILED: "LANGUAGE_DOWNLOAD_FAILED",
  PLAY_SOUND_FAILED: "PLAY_SOUND_FAILED",
  CODE_PUSH_SYNC_FAILED: "CODE_PUSH_SYNC_FAILED",
  INTELLIGENT_SEARCH_RESPONSE: "INTELLIGENT_SEARCH_RESPONSE",
  CONNECTION_VALIDATION_TIMEOUT: "CONNECTION_VALIDATION_TIMEOUT",
  FACEBOOK_SDK_INITIALIZATION_ERROR: "FACEBOOK_SDK_INITIALIZATION_ERROR",
} as const;

/** Events, kinds of error and states of the app, as reports name them. */
export const NOTIFICATION_RECEIVED = "NOTIFICATION_RECEIVED";
export const TRANSLATION_SELECTED = "TRANSLATION_SELECTED";
export const TRANSLATION_SOUND_LOAD_ERROR = "TRANSLATION_SOUND_LOAD_ERROR";
export const TRANSLATION_PLAYBACK_ERROR = "TRANSLATION_PLAYBACK_ERROR";
export const LANGUAGE_SELECTED = "LANGUAGE_SELECTED";
export const TOKEN_REFRESH_ERROR = "TOKEN_REFRESH_ERROR";
export const APP_STATE_ACTIVE = "active";
export const APP_STATE_INSTALL = "install";

interface Report {
  attributes: Record<string, string>;
  line: string;
  /** Undefined if the report only has a context. */
  error?: { message: string; name?: string };
}

/**
 * The attributes are requested first, so that the error is recorded with the context that belongs
 * to it. Each call is wrapped separately, so one that fails doesn't keep the next from being made.
 */
function report({ attributes, line, error }: Report): void {
  const { crashlytics } = outlets;
  for (const [name, value] of Object.entries(attributes))
    void unharmed(() => crashlytics.setAttribute(name, value));
  void unharmed(() => crashlytics.log(line));
  // A new Error is built from the message, so the recorded stack begins here and not where the
  // failure happened.
  if (error) void unharmed(() => crashlytics.recordError(new Error(error.message), error.name));
}

interface ApiCall {
  url: string;
  duration: number;
  responseCode: number;
  connection: string;
  error?: string;
}

interface MissingSound {
  labelId: number;
  cultureCode: string;
  targetGender: string;
}

/** Reports failures that don't stop the app, each one also as an analytics event. */
export const FirebaseCrashlyticsLogger = {
  logApiCall({ url, duration, responseCode, connection, error }: ApiCall): void {
    // Only a call with a non-empty error reaches Crashlytics. A successful one is logged as an
    // API_CALL event alone.
    if (error)
      report({
        attributes: { api_url: url, response_code: String(responseCode) },
        line: `API call failed: ${url}`,
        error: { message: error },
      });
    // Numbers are sent as texts, so a duration of 120 arrives as "120". The error key is left out,
    // not sent empty, if the call succeeded.
    FirebaseCrashlyticsLogger.trackEvent(FirebaseCrashlyticsEvent.API_CALL, {
      url,
      duration: String(duration),
      responseCode: String(responseCode),
      connection,
      ...(error ? { error } : {}),
    });
  },

  logTranslationSoundDownloadFailed(
    { labelId, cultureCode, targetGender }: MissingSound,
    exception?: unknown,
  ): void {
    // Without an exception the attributes and the line are still written, but no error is
    // recorded.
    report({
      attributes: {
        label_id: String(labelId),
        culture_code: String(cultureCode),
        target_gender: String(targetGender),
      },
      line: `Sound download failed for label: ${labelId}`,
      error: exception ? { message: `Sound download failed: ${String(exception)}` } : undefined,
    });
    FirebaseCrashlyticsLogger.trackEvent(FirebaseCrashlyticsEvent.SOUND_DOWNLOAD_FAILED, {
      labelId: String(labelId),
      cultureCode,
      targetGender,
      ...(exception ? { exception } : {}),
    });
  },

  logLanguageDownloadFailed(cultureCode: string, exception?: unknown): void {
    // For "sv-SE" and new Error("timeout") the recorded message is "Language download failed:
    // Error: timeout", because String puts the error's name in front.
    report({
      attributes: { culture_code: String(cultureCode) },
      line: `Language download failed: ${cultureCode}`,
      error: exception ? { message: `Language download failed: ${String(exception)}` } : undefined,
    });
    FirebaseCrashlyticsLogger.trackEvent(FirebaseCrashlyticsEvent.LANGUAGE_DOWNLOAD_FAILED, {
      cultureCode,
      ...(exception ? { exception } : {}),
    });
  },

  logTranslationPlayFailed(checksum: string, cultureCode: string): void {
    // No error is passed, so a failed playback leaves only attributes and a log line in
    // Crashlytics.
    report({
      attributes: { checksum: String(checksum), culture_code: String(cultureCode) },
      line: `Translation play failed: ${checksum}`,
    });
    FirebaseCrashlyticsLogger.trackEvent(FirebaseCrashlyticsEvent.PLAY_SOUND_FAILED, {
      checksum,
      cultureCode,
    });
  },

  logAppError(errorType: string, description: string, errorMessage?: string): void {
    // The type becomes the name of the recorded error. With || an empty errorMessage also falls
    // back to the description, so the error has a text if the description has one.
    report({
      attributes: { error_type: errorType, description },
      line: `App error: ${errorType} - ${description}`,
      error: { message: errorMessage || description, name: errorType },
    });
    // The caller's errorType is itself the event name here, not an entry of
    // FirebaseCrashlyticsEvent. Unlike above, a missing errorMessage becomes "" and the key stays
    // in the event.
    FirebaseCrashlyticsLogger.trackEvent(errorType, {
      description,
      errorMessage: errorMessage ?? "",
    });
  },

  logAppRating(): void {
    FirebaseCrashlyticsLogger.trackEvent(FirebaseCrashlyticsEvent.APP_RATING);
  },

  logConnectionValidationTimeout(): void {
    FirebaseCrashlyticsLogger.trackEvent(FirebaseCrashlyticsEvent.CONNECTION_VALIDATION_TIMEOUT);
  },

  logFacebookSdkInitializationError(error: unknown): void {
    // A caught value needn't be an Error, so it is turned into text once and that text is used for
    // all parts of the report.
    const text = String(error);
    report({
      attributes: { facebook_sdk_error: text },
      line: `Facebook SDK initialization error: ${text}`,
      error: { message: text },
    });
    FirebaseCrashlyticsLogger.trackEvent(
      FirebaseCrashlyticsEvent.FACEBOOK_SDK_INITIALIZATION_ERROR,
      { error },
    );
  },

  // The name is sent as it is, whereas FirebaseServices.analytics.trackEvent turns it into snake
  // case first.
  trackEvent(name: string, parameters: Record<string, unknown> = {}): void {
    void unharmed(() => outlets.firebaseAnalytics.logEvent(name, parameters));
  },
};
