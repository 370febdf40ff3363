import { wait } from "#/platform/scheduling/wait";
import { readList } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { type Answer, askBackend } from "#/services/askBackend";
import { tryUntilDone } from "#/services/tryUntilDone";
import { getStore } from "#/state/storeHandle";
import { readClinic, readOrganization } from "./accountRecords";
import { getUserRoles, isLmrInternalAdmin } from "./accountRoles";
import {
  selectAvailableClinics,
  selectAvailableOrganizations,
  selectCurrentOrganization,
  setAvailableClinics,
  setAvailableOrganizations,
} from "./accountSection";
import { getClinicsOfOrganization, getOrganizationValidation } from "./organizationValidation";

interface Fetch {
  isComplete: Promise<boolean>;
  end: (isComplete: boolean) => void;
}
let underWay: Fetch | undefined;
let stopTrying: (() => void) | undefined;

const SECOND_QUESTION_MS = 1000;

/**
 * Asks a second time if a filled list comes back empty. Believing a wrong one would take away the user's place of
 * work.
 */
async function believeEmptyTwice<T>(
  ask: () => Promise<Answer<T[]>>,
  known: readonly unknown[],
): Promise<Answer<T[]>> {
  const answer = await ask();
  if (!answer.ok || answer.value.length > 0 || known.length === 0) return answer;
  await wait(SECOND_QUESTION_MS);
  return ask();
}

async function askForPlaces() {
  const isInternalAdmin = isLmrInternalAdmin(await getUserRoles());
  const state = getStore().getState();
  const [organizations, clinics] = await Promise.all([
    believeEmptyTwice(
      () => askBackend(ApiEndpoints.organizations(!isInternalAdmin), readList(readOrganization)),
      selectAvailableOrganizations(state),
    ),
    believeEmptyTwice(
      () => askBackend(ApiEndpoints.clinics(), readList(readClinic)),
      selectAvailableClinics(state),
    ),
  ]);
  return { isInternalAdmin, organizations, clinics };
}
type Places = Awaited<ReturnType<typeof askForPlaces>>;

/** Stores the lists that were fetched. A list that failed stays as it was. */
function store({ isInternalAdmin, organizations, clinics }: Places): void {
  const { dispatch } = getStore();
  // Both in the same tick: organizations without their clinics would count as deactivated.
  if (organizations.ok) {
    const all = organizations.value;
    const own = isInternalAdmin ? all.filter((one) => one.isManagedManually) : all;
    dispatch(setAvailableOrganizations(own));
  }
  if (clinics.ok) dispatch(setAvailableClinics(clinics.value));
}

function begin(): Fetch {
  let end: Fetch["end"] = () => {};
  const isComplete = new Promise<boolean>((resolve) => (end = resolve));
  const fetch = { isComplete, end };
  void askForPlaces()
    .catch(() => undefined)
    .then((places) => {
      if (underWay !== fetch) return;
      const isAll = !!places?.organizations.ok && places.clinics.ok;
      underWay = undefined;
      if (isAll) stopTrying = void stopTrying?.();
      else stopTrying ??= tryUntilDone(fetchOnce);
      if (places) store(places);
      end(isAll);
    });
  return fetch;
}

function fetchOnce(): Promise<boolean> {
  underWay ??= begin();
  return underWay.isComplete;
}

/**
 * Fetches the user's organizations with their settings, and the clinics. Simultaneous callers share one fetch and
 * wait for its end, whatever its outcome. After a failure it repeats until both lists are there.
 */
export const fetchOrganizations = async (): Promise<void> => void (await fetchOnce());

/** Whether a fetch is running or will be repeated, so that organizations may still turn up. */
export const isLookingForOrganizations = (): boolean =>
  underWay !== undefined || stopTrying !== undefined;

/** Whether the current organization isn't known yet, or still has to be chosen. */
export function isOrganizationOpen(): boolean {
  const state = getStore().getState();
  if (selectCurrentOrganization(state)) return false;
  if (isLookingForOrganizations()) return true;
  const clinics = selectAvailableClinics(state);
  return selectAvailableOrganizations(state).some(
    (one) => getOrganizationValidation(one, getClinicsOfOrganization(clinics, one)).valid,
  );
}

/** For use after a change on the backend: a fetch that is already running may not include it yet. */
export async function fetchOrganizationsAfterChange(): Promise<void> {
  const mayBeOutdated = underWay !== undefined;
  await fetchOnce();
  if (mayBeOutdated) await fetchOnce();
}

/** Cancels all running requests, so that the next user's data is fetched anew. */
export function forgetOrganizationsFetch(): void {
  underWay?.end(false);
  underWay = undefined;
  stopTrying = void stopTrying?.();
}
