import type { ReactNode } from "react";
import { selectIsSignedIn } from "#/account/authSection";
import { useAppSelector } from "#/state/storeAccess";
import type { RootState } from "#/state/RootState";
import { lazyScreen } from "#/design/states/lazyScreen";
import {
  selectAvailableClinics,
  selectCurrentClinic,
  selectCurrentOrganization,
} from "./accountSection";
import { useQuestionInTurn } from "./useQuestionInTurn";

// Loaded only when needed, which is rare.
const ClinicSelector = lazyScreen(() =>
  import("./ClinicSelector").then((room) => room.ClinicSelector),
);

function selectIsClinicMissing(state: RootState): boolean {
  const organization = selectCurrentOrganization(state);
  return (
    selectIsSignedIn(state) &&
    organization?.type === "Team" &&
    selectAvailableClinics(state).some(
      ({ organizationId }) => organizationId === organization.id,
    ) &&
    selectCurrentClinic(state)?.organizationId !== organization.id
  );
}

/** Asks for the clinic before the app opens, if there are several. */
export function ClinicValidator({ children }: { children: ReactNode }) {
  const isAsked = useQuestionInTurn(useAppSelector(selectIsClinicMissing));
  return isAsked ? <ClinicSelector isInitialSelector /> : children;
}
