import type { PayloadAction } from "@reduxjs/toolkit";
import type { SagaIterator } from "redux-saga";
import { call, put, select } from "redux-saga/effects";
import { createLatestOnly } from "#/state/latestOnly";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { callLmrApi, Methods } from "#/services/backendClient";
import type { PublicPackage } from "#/services/records";
import {
  filterKnownPackageKeys,
  parseSelectedPackageKeysValue,
  serializeEnabledPackageKeys,
  sortPackageKeys,
} from "#/texts/contentPackages";
import { selectPublicPackages, selectSelectedPackageKeys } from "#/texts/packagesInForce";
import {
  markSelectedPackageKeysResolvedFromAccount,
  setSelectedPackageKeys,
} from "./accountSection";

type Keys = string[] | null;
const SETTING = "SelectedPackageKeys";

async function readStoredChoice(): Promise<{ value: string | null } | undefined> {
  try {
    const response = await callLmrApi(ApiEndpoints.getUserSettings());
    if (!response.ok) return undefined;
    const settings = (await response.json()) as Record<string, string | null | undefined>;
    return { value: settings[SETTING] ?? settings.selectedPackageKeys ?? null };
  } catch {
    return undefined;
  }
}

function saveChoice(keys: Keys): Promise<Response> {
  return keys === null
    ? callLmrApi(ApiEndpoints.removeUserSetting(SETTING), { method: Methods.DELETE })
    : callLmrApi(ApiEndpoints.setUserSetting(), {
        method: Methods.POST,
        data: { key: SETTING, value: serializeEnabledPackageKeys(keys) },
      });
}

const openSession = () => ({
  // Requests follow each other, so that the backend ends up with the last choice.
  requests: createPromiseQueue(),
  changes: createLatestOnly(),
  saving: 0,
  lastSaved: null as Keys,
});

/** The user's choice of content packages, shown at once and saved on the backend behind it. */
export function createPackageChoice() {
  let current = openSession();

  function* fetchSelectedPackageKeysSaga(): SagaIterator<void> {
    const session = current;
    const isLatest = session.changes.begin();
    const stored: { value: string | null } | undefined = yield call(session.requests.add, () =>
      session === current ? readStoredChoice() : undefined,
    );
    if (session !== current) return;
    if (stored && isLatest()) {
      const publicPackages: PublicPackage[] = yield select(selectPublicPackages);
      const keys =
        stored.value === null
          ? null
          : sortPackageKeys(
              filterKnownPackageKeys(parseSelectedPackageKeysValue(stored.value), publicPackages),
              publicPackages,
            );
      yield put(setSelectedPackageKeys(keys));
    }
    yield put(markSelectedPackageKeysResolvedFromAccount());
  }

  function* persistSelectedPackageKeysSaga({
    payload: keys,
  }: PayloadAction<Keys>): SagaIterator<void> {
    const session = current;
    const isLatest = session.changes.begin();
    if (session.saving === 0) session.lastSaved = yield select(selectSelectedPackageKeys);
    session.saving += 1;
    yield put(setSelectedPackageKeys(keys));
    try {
      const isSaved: boolean = yield call(session.requests.add, async () => {
        if (session !== current) return false;
        return saveChoice(keys).then(
          ({ ok }) => ok,
          () => false,
        );
      });
      if (session !== current) return;
      if (isSaved) {
        session.lastSaved = keys;
        yield put(markSelectedPackageKeysResolvedFromAccount());
      } else if (isLatest()) {
        yield put(setSelectedPackageKeys(session.lastSaved));
      }
    } finally {
      session.saving -= 1;
    }
  }

  return {
    fetchSelectedPackageKeysSaga,
    persistSelectedPackageKeysSaga,
    /** The next user waits for no request of the former one. */
    endSession: () => void (current = openSession()),
  };
}
