import { useAppSelector } from "#/state/storeAccess";
import { selectUserInfo } from "#/organization/accountSection";
import { DeleteAccount } from "./DeleteAccount";
import { useCanDeleteAccount } from "./useCanDeleteAccount";

export function DeleteAccountHOC() {
  const email = useAppSelector(selectUserInfo)?.email;
  const canDelete = useCanDeleteAccount();
  return canDelete && email ? <DeleteAccount email={email} /> : null;
}
