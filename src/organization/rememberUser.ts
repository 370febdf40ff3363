import { getStore } from "#/state/storeHandle";
import { selectUserId } from "#/organization/accountSection";

/** Gives a function that tells whether the same user is still signed in. For late answers. */
export function rememberUser(): () => boolean {
  const getId = () => selectUserId(getStore().getState());
  const id = getId();
  return () => getId() === id;
}
