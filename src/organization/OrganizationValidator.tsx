import { type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { selectIsSignedIn, useSignOut } from "#/account/authSection";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { useBackPress } from "#/design/overlays/useBackPress";
import { lazyScreen } from "#/design/states/lazyScreen";
import { showDialog } from "#/platform/dialog";
import type { Clinic, Organization } from "#/services/records";
import { foundAppTextMatch } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { textNow } from "#/texts/eventTexts";
import {
  selectAvailableClinics,
  selectAvailableOrganizations,
  selectCurrentClinic,
  selectCurrentOrganization,
  selectIsMdmLoggedIn,
  setCurrentClinic,
  setOrganization,
} from "./accountSection";
import {
  checkPlaces,
  getClinicsOfOrganization,
  getOrganizationValidation,
} from "./organizationValidation";
import { useQuestionInTurn } from "./useQuestionInTurn";

// Loaded only when needed, which is rare.
const OrganizationInfoComplement = lazyScreen(() =>
  import("./OrganizationInfoComplement").then((room) => room.OrganizationInfoComplement),
);
const OrganizationSelector = lazyScreen(() =>
  import("./OrganizationSelector").then((room) => room.OrganizationSelector),
);

function tell(reasonKey: AppTextKey): void {
  const title = textNow(reasonKey, undefined, { useDefaultLanguageFallback: false });
  if (foundAppTextMatch(title)) showDialog({ title });
}

interface Lists {
  organizations: Organization[];
  clinics: Clinic[];
}

/** Counts the valid organizations of the last check. A check follows when both lists are new. */
function useValidOrganizationCount({ organizations, clinics }: Lists): number | undefined {
  const dispatch = useAppDispatch();
  const lastSeen = useRef<Lists>(undefined);
  const [validCount, setValidCount] = useState<number>();

  // Runs before the first paint, so that no screen flashes up.
  useLayoutEffect(() => {
    const last = lastSeen.current;
    if (last && (last.organizations === organizations || last.clinics === clinics)) return;
    lastSeen.current = { organizations, clinics };
    const state = getStore().getState();
    const check = checkPlaces({
      organizations,
      clinics,
      current: selectCurrentOrganization(state),
      currentClinic: selectCurrentClinic(state),
    });
    if (check.chosen) {
      dispatch(setOrganization(check.chosen.organization));
      dispatch(setCurrentClinic(check.chosen.clinic));
    }
    setValidCount(check.validCount);
    if (check.reasonKey) tell(check.reasonKey);
  }, [dispatch, organizations, clinics]);

  return validCount;
}

/** Shows the app only once an organization is chosen, if the user has any. */
export function OrganizationValidator({ children }: { children: ReactNode }) {
  const isSignedIn = useAppSelector(selectIsSignedIn);
  const hasEnteredApp = useAppSelector(selectHasEnteredApp);
  const organizations = useAppSelector(selectAvailableOrganizations);
  const clinics = useAppSelector(selectAvailableClinics);
  const current = useAppSelector(selectCurrentOrganization);
  const isMdmLoggedIn = useAppSelector(selectIsMdmLoggedIn);
  const { signOutAndClearData } = useSignOut();
  const validCount = useValidOrganizationCount({ organizations, clinics });

  const [leftForLater, setLeftForLater] = useState<Organization["id"][]>([]);
  const unnamed = organizations.find(
    ({ id, name, role }) => !name && role === "Owner" && !leftForLater.includes(id),
  );
  const stored = organizations.find(({ id }) => id === current?.id);
  const isStoredUsable =
    !!stored && getOrganizationValidation(stored, getClinicsOfOrganization(clinics, stored)).valid;
  const isOpen = validCount !== undefined || (hasEnteredApp && isStoredUsable);

  const isChoiceMissing = organizations.length > 0 && !!validCount && current?.id === undefined;
  // Signing in fetches the lists before it has finished. Its screen stays until then.
  const isAsked = useQuestionInTurn(isSignedIn && (!!unnamed || isChoiceMissing), isOpen);
  useBackPress(() => {
    if (!isMdmLoggedIn) signOutAndClearData();
    return true;
  }, isAsked && isChoiceMissing);

  if (!isOpen) return null;
  if (!isAsked) return children;
  if (unnamed)
    return (
      <OrganizationInfoComplement
        key={unnamed.id}
        organization={unnamed}
        onLater={() => setLeftForLater([...leftForLater, unnamed.id])}
      />
    );
  return <OrganizationSelector isInitialSelector />;
}
