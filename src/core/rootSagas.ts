import { soundSaga } from "#/content/offline/soundSaga";
import { spokenWordsSaga } from "#/live_translate/spokenWordsSaga";
import { playlistsSaga } from "#/library/playlistsSaga";
import { contentHighlightsSaga } from "#/discovery/highlights/contentHighlightsSaga";
import { accountSaga } from "#/organization/accountSaga";
import { amplitudeSaga } from "#/services/telemetry/amplitudeSaga";
import { entityLoaderSaga } from "#/texts/entityLoaderSaga";
import { asyncStorageSaga } from "./asyncStorageSaga";
import { startupSaga } from "./startupSaga";

/** The workflows that start with the store, in this order. */
export const rootSagas = [
  soundSaga,
  entityLoaderSaga,
  amplitudeSaga,
  asyncStorageSaga,
  accountSaga,
  playlistsSaga,
  contentHighlightsSaga,
  startupSaga,
  spokenWordsSaga,
];
