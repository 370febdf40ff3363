import { combineReducers } from "@reduxjs/toolkit";
import { authReducer } from "#/account/authSection";
import { popupReducer } from "#/design/overlays/popupSection";
import { soundReducer } from "#/content/soundSections";
import { contentHighlightReducer } from "#/discovery/contentHighlightSection";
import { personalizationReducer } from "#/discovery/personalizationSection";
import { playlistsReducer } from "#/library/playlistsSection";
import { liveTranslatePersistedReducer } from "#/live_translate/liveTranslatePersistedSection";
import { liveTranslateReducer } from "#/live_translate/liveTranslateSection";
import { accountReducer } from "#/organization/accountSection";
import { sessionLoggingReducer } from "#/session_log/sessionLoggingSection";
import { modelLoadingReducer } from "#/offline/modelLoading/modelLoadingSection";
import { contentReducers } from "#/texts/contentReducers";
import { accessibilityReducer } from "#/state/accessibilitySection";
import { settingsReducer } from "#/state/settingsSection";
import { snackbarReducer } from "#/state/snackbarSection";
import { uiReducer } from "#/state/uiSection";

/** All sections of the state, in the order in which they handle an action. */
export const rootReducer = combineReducers({
  settings: settingsReducer,
  modelLoading: modelLoadingReducer,
  ui: uiReducer,
  accessibility: accessibilityReducer,
  popup: popupReducer,
  entities: combineReducers({
    playlists: playlistsReducer,
    ...contentReducers,
  }),
  sound: soundReducer,
  account: accountReducer,
  personalization: personalizationReducer,
  auth: authReducer,
  contentHighlight: contentHighlightReducer,
  snackbar: snackbarReducer,
  liveTranslate: liveTranslateReducer,
  liveTranslatePersisted: liveTranslatePersistedReducer,
  sessionLogging: sessionLoggingReducer,
});
