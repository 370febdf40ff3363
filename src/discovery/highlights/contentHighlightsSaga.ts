import type { PayloadAction } from "@reduxjs/toolkit";
import { subDays } from "date-fns/subDays";
import type { SagaIterator } from "redux-saga";
import { call, put, select, takeEvery } from "redux-saga/effects";
import type { Answer } from "#/services/askBackend";
import type { ContentHighlight } from "#/services/records";
import { createLatestOnly } from "#/state/latestOnly";
import { signOut } from "#/state/signOut";
import { safely } from "#/state/worker";
import { collectPackageMembershipById } from "#/texts/contentPackages";
import { selectPackageKeysToAskFor } from "#/texts/packagesInForce";
import {
  fetchContentHighlights,
  fetchContentHighlightsError,
  setContentHighlights,
} from "../contentHighlightSection";
import { askForHighlights, getHighlightDayLimit } from "./highlightRequests";

const fetches = createLatestOnly();

/** Fetches the latest highlights. After a failure the stored ones stay. Of concurrent fetches only the last one counts. */
function* refreshHighlights({
  payload: { cultureCode },
}: PayloadAction<{ cultureCode: string }>): SagaIterator<void> {
  const isLatest = fetches.begin();
  const start = subDays(new Date(), getHighlightDayLimit());
  const packages: string[] = yield select(selectPackageKeysToAskFor);
  const answer: Answer<ContentHighlight[]> = yield call(() =>
    askForHighlights(cultureCode, packages, { start }),
  );
  if (!isLatest()) return;
  yield put(
    answer.ok
      ? setContentHighlights({
          contentHighlights: answer.value,
          packageMembershipById: collectPackageMembershipById(answer.value),
          startDate: start.toString(),
        })
      : fetchContentHighlightsError(),
  );
}

/** Keeps the highlights of new content current. */
export function* contentHighlightsSaga(): SagaIterator<void> {
  yield takeEvery(fetchContentHighlights, safely(refreshHighlights));
  yield takeEvery(signOut, () => fetches.cancel());
}
