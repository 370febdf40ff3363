import { getStore } from "#/state/storeHandle";
import { selectUserInfo } from "#/organization/accountSection";

/** Tells later whether the same user is still signed in: a late answer must do nothing to the next one. */
export function rememberUser(): () => boolean {
  const getId = () => selectUserInfo(getStore().getState())?.id;
  const id = getId();
  return () => getId() === id;
}
