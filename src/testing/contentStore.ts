import { combineReducers, configureStore, createReducer } from "@reduxjs/toolkit";
import createSagaMiddleware from "redux-saga";
import { settingsReducer } from "#/state/settingsSection";
import { signOut } from "#/state/signOut";
import { publishStore } from "#/state/storeHandle";
import { uiReducer } from "#/state/uiSection";
import type { AppStore, RootState } from "#/state/RootState";
import type { PhraseTranslation, PublicPackage } from "#/services/records";
import { contentReducers } from "#/texts/contentReducers";
import { entityLoaderSaga } from "#/texts/entityLoaderSaga";
import { setPublicPackages } from "#/texts/neighbourRequests";

// For tests: a store with the content sections, and records to fill it with.

interface Account {
  publicPackages: PublicPackage[];
  selectedPackageKeys: string[] | null;
  hasResolvedSelectedPackageKeysFromAccount: boolean;
  organization?: { id: number; settings: { name: string; value: string }[] };
}

export function createContentStore(
  start: { account?: Partial<Account>; isSignedIn?: boolean } = {},
) {
  const sagas = createSagaMiddleware();
  const actions: string[] = [];
  const account: Account = {
    publicPackages: [],
    selectedPackageKeys: null,
    hasResolvedSelectedPackageKeysFromAccount: true,
    ...start.account,
  };
  const store = configureStore({
    reducer: combineReducers({
      settings: settingsReducer,
      ui: uiReducer,
      auth: createReducer({ isSignedIn: start.isSignedIn ?? false }, (builder) =>
        builder
          .addCase(signOut, () => ({ isSignedIn: false }))
          .addCase("auth/loginSuccess", () => ({ isSignedIn: true })),
      ),
      account: createReducer(account, (builder) =>
        builder.addCase(setPublicPackages, (state, { payload }) => {
          state.publicPackages = payload;
        }),
      ),
      liveTranslate: createReducer({ isAllowedToUseLiveTranslate: false }, () => {}),
      entities: combineReducers(contentReducers),
    }),
    middleware: (getDefault) =>
      getDefault({ serializableCheck: false, immutableCheck: false, thunk: false }).concat(
        () => (next) => (action) => {
          actions.push((action as { type: string }).type);
          return next(action);
        },
        sagas,
      ),
  });
  publishStore(store as unknown as AppStore);
  const loading = sagas.run(entityLoaderSaga);
  return {
    store: store as unknown as AppStore,
    actions,
    state: () => store.getState() as unknown as RootState,
    stop: () => loading.cancel(),
  };
}

export const phrase = (id: number, more: Partial<PhraseTranslation> = {}): PhraseTranslation => ({
  id,
  variants: [{ type: "Neutral", text: `phrase ${id}`, soundChecksum: `p${id}` }],
  sensitive: false,
  isEvaluationPhrase: false,
  supportsLiveTranslateReply: false,
  ...more,
});
