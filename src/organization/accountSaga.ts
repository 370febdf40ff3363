import type { PayloadAction } from "@reduxjs/toolkit";
import type { SagaIterator } from "redux-saga";
import { call, put, select, takeEvery } from "redux-saga/effects";
import { createLatestOnly } from "#/state/latestOnly";
import { selectUserLocale, setPersonalizationCompleted } from "#/state/settingsSection";
import { signOut } from "#/state/signOut";
import { createStartupFetchController } from "#/state/startupFetchController";
import { getStore } from "#/state/storeHandle";
import { safely } from "#/state/worker";
import { selectPublicPackages } from "#/texts/packagesInForce";
import type { RootState } from "#/state/RootState";
import { ApiEndpoints } from "#/services/apiEndpoints";
import type {
  CustomInterpreterServiceType,
  Id,
  InterpreterService,
  Organization,
  PublicPackage,
  UserInfo,
  YourLibraryItem,
} from "#/services/records";
import { UserProperties } from "#/services/telemetry/userProperties";
import { readList, readRecord, type ReadRecord } from "#/services/answerReaders";
import { type Answer, askBackend } from "#/services/askBackend";
import { createRepeater } from "#/services/createRepeater";
import {
  readCustomInterpreterServiceType,
  readInterpreterService,
  readUserInfo,
} from "./accountRecords";
import {
  fetchCustomInterpreterServiceTypes,
  fetchInterpreterServices,
  fetchOrganizationsRequested,
  fetchPublicPackages,
  fetchSelectedPackageKeys,
  fetchUserFeatureFlags,
  fetchUserInfoRequested,
  fetchYourLibraryItems,
  fetchYourLibraryItemsFinished,
  isIdMadeHere,
  persistSelectedPackageKeys,
  selectCurrentOrganization,
  selectCustomInterpreterServiceTypes,
  selectInterpreterServices,
  selectUserInfo,
  selectYourLibraryItemsRaw,
  setCustomInterpreterServiceTypes,
  setInterpreterServices,
  setPublicPackages,
  setUserInfo,
  setYourLibraryItems,
} from "./accountSection";
import { fetchFeatureFlags, forgetFeatureFlagsFetch } from "./fetchFeatureFlags";
import { fetchOrganizations, forgetOrganizationsFetch } from "./fetchOrganizations";
import { forgetInterpreterAnswers, noteInterpreterAnswer } from "./interpreters/interpreterAnswers";
import { createPackageChoice } from "./packageChoice";

const userInfoFetch = createStartupFetchController("userInfo");

// Counts the sessions, so that one user's response is never stored for the next.
let session = 0;
const beginInSession = () => {
  const begun = session;
  return () => begun === session;
};

const publicPackages = createLatestOnly();
const publicPackagesQuestion = createRepeater();
const interpreterServices = createLatestOnly();
const serviceTypes = createLatestOnly();
const library = createLatestOnly();
const libraryQuestion = createRepeater();
const packageChoice = createPackageChoice();

function* fetchPublicPackagesSaga(): SagaIterator<void> {
  const isLatest = publicPackages.begin();
  const userLocale: string | undefined = yield select(selectUserLocale);
  const answer: Answer<PublicPackage[]> = yield call(() =>
    askBackend(ApiEndpoints.getPublicPackage(userLocale), readList<PublicPackage>()),
  );
  if (!isLatest()) return;
  if (answer.ok) yield put(setPublicPackages(answer.value));
  const known: PublicPackage[] = yield select(selectPublicPackages);
  if (known.length > 0) publicPackagesQuestion.stop();
  else publicPackagesQuestion.repeat(() => getStore().dispatch(fetchPublicPackages()));
}

/** Fetches interpreter services or their types, and stores them if the organization is still the current one. */
function fetchForOrganization<Entry extends { organizationId: Id }>(source: {
  kind: Parameters<typeof noteInterpreterAnswer>[0];
  latest: ReturnType<typeof createLatestOnly>;
  getAddress: (organizationId: Id) => string;
  readRecord: ReadRecord<Entry>;
  select: (state: RootState) => Entry[];
  store: (entries: Entry[]) => PayloadAction<Entry[]>;
}) {
  return function* fetchForOrganizationSaga({
    payload: organizationId,
  }: PayloadAction<number>): SagaIterator<void> {
    const isLatest = source.latest.begin();
    const stored: Entry[] = yield select(source.select);
    const own = stored.filter((entry) => entry.organizationId === organizationId);
    const answer: Answer<Entry[]> = yield call(() =>
      askBackend(source.getAddress(organizationId), readList(source.readRecord)),
    );
    const current: Organization | null = yield select(selectCurrentOrganization);
    if (!isLatest() || current?.id !== organizationId) return;
    // The records may lack the organization's id, so it is taken from the request.
    if (answer.ok)
      yield put(source.store(answer.value.map((entry) => ({ ...entry, organizationId }))));
    else if (own.length < stored.length) yield put(source.store(own));
    noteInterpreterAnswer(source.kind, { organizationId, isGood: answer.ok });
  };
}

const fetchInterpreterServicesSaga = fetchForOrganization<InterpreterService>({
  kind: "services",
  latest: interpreterServices,
  getAddress: ApiEndpoints.getInterpreterServices,
  readRecord: readInterpreterService,
  select: selectInterpreterServices,
  store: setInterpreterServices,
});

const fetchCustomInterpreterServiceTypesSaga = fetchForOrganization<CustomInterpreterServiceType>({
  kind: "types",
  latest: serviceTypes,
  getAddress: ApiEndpoints.getCustomInterpreterServiceTypes,
  readRecord: readCustomInterpreterServiceType,
  select: selectCustomInterpreterServiceTypes,
  store: setCustomInterpreterServiceTypes,
});

function* fetchYourLibraryItemsSaga(): SagaIterator<void> {
  const isLatest = library.begin();
  const before: YourLibraryItem[] = yield select(selectYourLibraryItemsRaw);
  try {
    const answer: Answer<YourLibraryItem[]> = yield call(() =>
      askBackend(ApiEndpoints.yourLibrary(), readList<YourLibraryItem>()),
    );
    if (!isLatest()) return;
    if (!answer.ok && answer.why !== "refused") {
      // Without a retry the library would look empty, or a new playlist would stay without its record.
      if (before.length === 0 || before.some(({ id }) => isIdMadeHere(id)))
        libraryQuestion.repeat(() => getStore().dispatch(fetchYourLibraryItems()));
      return;
    }
    libraryQuestion.stop();
    const now: YourLibraryItem[] = yield select(selectYourLibraryItemsRaw);
    // A user without the right to a library keeps the stored one.
    if (!answer.ok) yield put(setYourLibraryItems(now));
    // If a star was set meanwhile, this response may be outdated, so the library is fetched again.
    else yield put(now === before ? setYourLibraryItems(answer.value) : fetchYourLibraryItems());
  } finally {
    yield put(fetchYourLibraryItemsFinished());
  }
}

function* fetchUserFeatureFlagsSaga(): SagaIterator<void> {
  const isSignedIn: boolean = yield select((state: RootState) => state.auth.isSignedIn);
  if (isSignedIn) yield call(fetchFeatureFlags);
}

function* fetchUserInfoSaga({
  payload: { source },
}: PayloadAction<{ source: string }>): SagaIterator<void> {
  if (!userInfoFetch.start({ source })) return;
  const isSameSession = beginInSession();
  const stored: UserInfo | null = yield select(selectUserInfo);
  let outcome: "success" | "error" = "error";
  try {
    const answer: Answer<UserInfo> = yield call(() =>
      askBackend(ApiEndpoints.userInfo(), readRecord(readUserInfo)),
    );
    if (!answer.ok || !isSameSession()) return;
    const userInfo = answer.value;
    // If another record was stored meanwhile, this response may be older.
    if ((yield select(selectUserInfo)) === stored) yield put(setUserInfo(userInfo));
    // Any answer by the user counts, also "no".
    yield put(setPersonalizationCompleted("isHealthcareProfessional" in userInfo));
    UserProperties.accountType(userInfo.isClinicAccount ? "clinic" : "personal");
    UserProperties.sharedAccountUsername(userInfo.isClinicAccount ? userInfo.username : undefined);
    outcome = "success";
  } finally {
    // At a sign-out `endSession` has already released the guard.
    if (isSameSession()) userInfoFetch.finish({ source, outcome });
  }
}

function* fetchOrganizationsSaga({
  payload: { onComplete },
}: PayloadAction<{ onComplete?: () => void }>): SagaIterator<void> {
  yield call(fetchOrganizations);
  onComplete?.();
}

/** Cancels all running requests, so that the next user's data is fetched anew. */
function endSession(): void {
  session += 1;
  packageChoice.endSession();
  for (const latest of [publicPackages, interpreterServices, serviceTypes, library])
    latest.cancel();
  for (const question of [publicPackagesQuestion, libraryQuestion]) question.stop();
  forgetFeatureFlagsFetch();
  forgetInterpreterAnswers();
  forgetOrganizationsFetch();
  userInfoFetch.finish({ source: signOut.type, outcome: "error" });
}

/** Fetches and saves the data of the account section. After a failure the stored data stays. */
export function* accountSaga(): SagaIterator<void> {
  yield takeEvery(signOut, endSession);
  yield takeEvery(fetchPublicPackages, safely(fetchPublicPackagesSaga));
  yield takeEvery(fetchSelectedPackageKeys, safely(packageChoice.fetchSelectedPackageKeysSaga));
  yield takeEvery(persistSelectedPackageKeys, safely(packageChoice.persistSelectedPackageKeysSaga));
  yield takeEvery(fetchInterpreterServices, safely(fetchInterpreterServicesSaga));
  yield takeEvery(
    fetchCustomInterpreterServiceTypes,
    safely(fetchCustomInterpreterServiceTypesSaga),
  );
  yield takeEvery(fetchYourLibraryItems, safely(fetchYourLibraryItemsSaga));
  yield takeEvery(fetchOrganizationsRequested, safely(fetchOrganizationsSaga));
  yield takeEvery(fetchUserInfoRequested, safely(fetchUserInfoSaga));
  yield takeEvery(fetchUserFeatureFlags, safely(fetchUserFeatureFlagsSaga));
}
