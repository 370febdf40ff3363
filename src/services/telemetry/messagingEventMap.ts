import { AmplitudeLogTypes as Log } from "#/services/telemetry/amplitudeLogTypes";

interface MessagingEvent {
  name: string;
  /** The analytics parameter for each property of the messaging service. */
  properties?: Record<string, string>;
}

/** The analytics events that are forwarded to the messaging service, with the names that it uses. */
export const messagingEventMap: Partial<Record<string, MessagingEvent>> = {
  [Log.TRANSLATION_LOG]: {
    name: "phrase_library_translation_made",
    properties: { target_language: "targetCultureCode" },
  },
  [Log.LIVE_TRANSLATE_TRANSLATION_MADE]: {
    name: "live_translate_translation_made",
    properties: { target_language: "targetCultureCode" },
  },
  [Log.DICTATION_SPEECH_TRANSCRIBED]: { name: "dictation_made" },
  [Log.LIVE_TRANSLATE_BACK_TRANSLATION_TRIGGERED]: { name: "back_translation_pressed" },
  [Log.LIVE_TRANSLATE_HANDS_FREE_STARTED]: { name: "hands_free_session_started" },
  [Log.INTERPRETER_SERVICE_PRESSED]: { name: "interpreter_service_pressed" },
  [Log.SESSION_LOG_ACTION_SELECTED]: {
    name: "current_session_translation_history_action_selected",
    properties: { action: "action" },
  },
  [Log.ACCOUNT_SETUP_COMPLETED]: { name: "account_setup_completed" },
  [Log.DELETED_ACCOUNT]: { name: "account_deleted" },
  [Log.CHANGED_TARGET_LANGUAGE]: {
    name: "target_language_changed",
    properties: { target_language: "targetLanguageCode", target_dialect: "targetDialectCode" },
  },
  [Log.DETECT_LANGUAGE_CALLED]: { name: "detect_language_called" },
  [Log.IMAGE_SUPPORT_SHOWN]: { name: "image_support_shown" },
  [Log.PLAYLIST_EVENT]: { name: "playlist_event", properties: { event: "event" } },
  [Log.STARRED_PLAYLIST]: { name: "starred_playlist", properties: { action: "action" } },
};
