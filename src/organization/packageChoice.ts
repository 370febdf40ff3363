import type { PayloadAction } from "@reduxjs/toolkit";
import type { SagaIterator } from "redux-saga";
import { call, put, select } from "redux-saga/effects";
import { createLatestOnly } from "#/state/latestOnly";
import { getStore } from "#/state/storeHandle";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { type Answer, askBackend } from "#/services/askBackend";
import { readNothing, readRecord } from "#/services/answerReaders";
import { createRepeater } from "#/services/createRepeater";
import { Methods } from "#/services/backendClient";
import type { PublicPackage } from "#/services/records";
import {
  filterKnownPackageKeys,
  parseSelectedPackageKeysValue,
  serializeEnabledPackageKeys,
  sortPackageKeys,
} from "#/texts/contentPackages";
import { selectPublicPackages, selectSelectedPackageKeys } from "#/texts/packagesInForce";
import { showNotice } from "#/texts/eventTexts";
import {
  fetchSelectedPackageKeys,
  markSelectedPackageKeysResolvedFromAccount,
  setSelectedPackageKeys,
} from "./accountSection";

type Keys = string[] | null;
const SETTING = "SelectedPackageKeys";

type UserSettings = Record<string, string | null>;

const serializeChoice = (keys: Keys) => keys && serializeEnabledPackageKeys(keys);

const askForStoredChoice = () =>
  askBackend(ApiEndpoints.getUserSettings(), readRecord<UserSettings>());

function saveChoice(keys: Keys): Promise<Answer<void>> {
  return keys === null
    ? askBackend(ApiEndpoints.removeUserSetting(SETTING), readNothing, { method: Methods.DELETE })
    : askBackend(ApiEndpoints.setUserSetting(), readNothing, {
        method: Methods.POST,
        data: { key: SETTING, value: serializeEnabledPackageKeys(keys) },
      });
}

function readChoice(settings: UserSettings, publicPackages: readonly PublicPackage[]): Keys {
  const value = settings[SETTING] ?? settings.selectedPackageKeys ?? null;
  if (value === null) return null;
  const known = filterKnownPackageKeys(parseSelectedPackageKeysValue(value), publicPackages);
  return sortPackageKeys(known, publicPackages);
}

const openSession = () => ({
  // Requests run one after the other, so that the backend ends up with the last choice.
  requests: createPromiseQueue(),
  changes: createLatestOnly(),
  saving: 0,
  lastSaved: null as Keys,
});

/** The user's choice of content packages. It is shown at once and saved in the background. */
export function createPackageChoice() {
  let current = openSession();
  const question = createRepeater();

  function* fetchSelectedPackageKeysSaga(): SagaIterator<void> {
    const session = current;
    const isLatest = session.changes.begin();
    const stored: Answer<UserSettings> | undefined = yield call(session.requests.add, () =>
      session === current ? askForStoredChoice() : undefined,
    );
    if (session !== current) return;
    if (stored && !stored.ok && stored.why !== "refused")
      question.repeat(() => getStore().dispatch(fetchSelectedPackageKeys()));
    else question.stop();
    if (stored?.ok && isLatest())
      yield put(
        setSelectedPackageKeys(readChoice(stored.value, yield select(selectPublicPackages))),
      );
    yield put(markSelectedPackageKeysResolvedFromAccount());
  }

  function* persistSelectedPackageKeysSaga({
    payload: keys,
  }: PayloadAction<Keys>): SagaIterator<void> {
    const session = current;
    const isLatest = session.changes.begin();
    question.stop();
    if (session.saving === 0) session.lastSaved = yield select(selectSelectedPackageKeys);
    session.saving += 1;
    yield put(setSelectedPackageKeys(keys));
    try {
      const saved: Answer<void> | undefined = yield call(session.requests.add, () =>
        session === current ? saveChoice(keys) : undefined,
      );
      if (session !== current) return;
      if (saved?.ok) {
        session.lastSaved = keys;
        yield put(markSelectedPackageKeysResolvedFromAccount());
      } else if (isLatest()) {
        // The choice may have been saved even if the response got lost.
        const stored: Answer<UserSettings> = yield call(session.requests.add, askForStoredChoice);
        if (session !== current || !isLatest()) return;
        if (stored.ok)
          session.lastSaved = readChoice(stored.value, yield select(selectPublicPackages));
        yield put(setSelectedPackageKeys(session.lastSaved));
        if (serializeChoice(session.lastSaved) !== serializeChoice(keys))
          showNotice("genericError_withTryAgain");
      }
    } finally {
      session.saving -= 1;
    }
  }

  return {
    fetchSelectedPackageKeysSaga,
    persistSelectedPackageKeysSaga,
    /** A new queue, so that the next user doesn't wait for requests of the former one. */
    endSession() {
      current = openSession();
      question.stop();
    },
  };
}
