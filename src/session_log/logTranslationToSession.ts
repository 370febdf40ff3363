/*
 * Turns a translation into a log entry and decides whether it is logged now, queued or dropped.
 * The thunk works out the logging state from the organization, the user's setting and the feature
 * flag, then fills in the entry's speaker, languages and time from the store.
 */
import { selectIsSignedIn } from "#/account/authSection";
import type { AppDispatch, RootState } from "#/state/RootState";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { isOrganizationOpen } from "#/organization/fetchOrganizations";
import { getOrganizationSetting } from "#/organization/useOrganizationSettings";
import type { Language, Organization } from "#/services/records";
import { SESSION_LOGGING_FEATURE_FLAG_KEY } from "#/services/remoteConfig";
import { selectTargetLanguage, selectUserLanguage } from "#/state/settingsSection";
import { readFeatureFlag } from "#/texts/useFeatureFlag";
import { queuePendingLog } from "./pendingLogs";
import type {
  NewSessionLogEntry,
  SessionLogDirection,
  SessionLogEntryMetadata,
  SessionLogOrigin,
  TranslationMethod,
} from "./sessionLogEntries";
import { logEntry, selectSessionLoggingUserSettings } from "./sessionLoggingSection";

/** A translation that a screen has shown or played. */
export interface SessionLogTranslation {
  direction: SessionLogDirection;
  origin: SessionLogOrigin;
  translationMethod: TranslationMethod;
  sourceText: string;
  targetText: string;
  labelId?: number;
  /** The turns of a conversation that it came from. */
  correlationIds?: string[];
  /** By default the languages that are chosen now. */
  sourceLanguage?: Language;
  targetLanguage?: Language;
  createdAt?: string;
  metadata?: SessionLogEntryMetadata;
}

export const sessionLoggingFlag = {
  flagKey: SESSION_LOGGING_FEATURE_FLAG_KEY,
  appTextKey: "featureFlag_sessionLogging",
} as const;

/**
 * Keeps two answers apart: whether the feature can be seen, and whether it logs. Being enabled
 * implies being available, but not the reverse.
 */
export function resolveSessionLogging(
  organization: Organization | null,
  userSettingsEnabled: boolean,
  sessionLoggingFeatureEnabled: boolean,
) {
  const isSet = (name: Parameters<typeof getOrganizationSetting>[1]) =>
    getOrganizationSetting(organization, name) === "true";
  const disableViaOrganization = isSet("DisableSessionLogging");
  // An organization that only disables logging leaves the feature visible but not enabled. It
  // disappears when HideOptInFeatures is set as well; that setting alone changes nothing here.
  const featureAvailable =
    sessionLoggingFeatureEnabled && !(disableViaOrganization && isSet("HideOptInFeatures"));
  return {
    sessionLoggingFeatureEnabled,
    disableViaOrganization,
    /** Whether the app shows the log and its settings. */
    featureAvailable,
    /** Whether translations are being logged. */
    enabled: featureAvailable && userSettingsEnabled && !disableViaOrganization,
    userSettingsEnabled,
  };
}

function completeTranslation(
  state: RootState,
  { labelId, sourceLanguage, targetLanguage, ...translation }: SessionLogTranslation,
): NewSessionLogEntry {
  const { direction, origin, metadata } = translation;
  const isFromStaff = direction === "hcpToPatient";
  const staff = selectUserLanguage(state);
  const patient = selectTargetLanguage(state);
  // The origin goes before the direction: a phrase runs from the staff's language to the
  // patient's, a reply the other way round, and other origins follow the direction. The speaker
  // below depends on the direction alone.
  const isStaffFirst = origin === "phrase" || (origin !== "reply" && isFromStaff);
  // Each language falls back separately, so a caller may give just one. A reply with only a
  // targetLanguage still takes the patient's chosen language as its source.
  const source = sourceLanguage ?? (isStaffFirst ? staff : patient);
  const target = targetLanguage ?? (isStaffFirst ? patient : staff);
  return {
    ...translation,
    createdAt: translation.createdAt ?? new Date().toISOString(),
    speaker: isFromStaff ? "hcp" : "patient",
    sourceLanguageCode: source?.languageCode,
    sourceLanguageName: source?.name,
    targetLanguageCode: target?.languageCode,
    targetLanguageName: target?.name,
    metadata: { ...metadata, labelId: labelId ?? metadata?.labelId },
    organizationId: selectCurrentOrganization(state)?.id,
  };
}

/** Logs a translation, or queues it until it is known whether the feature is on and the organization allows it. */
export const logTranslationToSession =
  (translation: SessionLogTranslation) => (dispatch: AppDispatch, getState: () => RootState) => {
    const state = getState();
    if (!selectIsSignedIn(state)) return;
    const { enabled, userSettingsEnabled, disableViaOrganization } = resolveSessionLogging(
      selectCurrentOrganization(state),
      selectSessionLoggingUserSettings(state).enabled,
      readFeatureFlag(state, sessionLoggingFlag),
    );
    // The entry is completed before it may be queued, so that it keeps the languages and the time
    // of this moment. Flushing the queue later replaces just its organizationId.
    const entry = completeTranslation(state, translation);
    // An enabled log still queues while isOrganizationOpen() is true. With the flag off, an entry
    // is queued too, provided that the user wants logging and the organization has not disabled
    // it. Otherwise it is dropped.
    if (enabled && !isOrganizationOpen()) dispatch(logEntry(entry));
    else if (userSettingsEnabled && !disableViaOrganization) queuePendingLog(entry);
  };
