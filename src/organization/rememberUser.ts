import { getStore } from "#/state/storeHandle";
import { selectUserId } from "#/organization/accountSection";

/** Returns a function that tells whether the same user is still signed in, to check late responses. */
export function rememberUser(): () => boolean {
  const getId = () => selectUserId(getStore().getState());
  const id = getId();
  return () => getId() === id;
}
