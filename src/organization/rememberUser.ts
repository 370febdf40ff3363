import { getStore } from "#/state/storeHandle";
import { selectUserInfo } from "#/organization/accountSection";

/** Gives a function that tells whether the same user is still signed in. For late answers. */
export function rememberUser(): () => boolean {
  const getId = () => selectUserInfo(getStore().getState())?.id;
  const id = getId();
  return () => getId() === id;
}
