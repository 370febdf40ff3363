/*
 * Lets only users who may delete their account and have an address reach the deletion steps.
 */
import { LoadingScreen } from "#/design/states/LoadingScreen";
import { NoAccess } from "#/design/states/NoAccess";
import { selectUserInfo } from "#/organization/accountSection";
import { useAppSelector } from "#/state/storeAccess";
import { DeleteAccount } from "./DeleteAccount";
import { useCanDeleteAccount } from "./useCanDeleteAccount";

export function DeleteAccountHOC() {
  const email = useAppSelector(selectUserInfo)?.email;
  const canDelete = useCanDeleteAccount();
  // Undefined means the roles are still being read, so refusing now would be premature.
  if (canDelete === undefined) return <LoadingScreen />;
  return canDelete && email ? <DeleteAccount email={email} /> : <NoAccess />;
}
