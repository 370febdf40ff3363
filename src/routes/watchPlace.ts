import type { NavigationProp, ParamListBase } from "@react-navigation/native";
import { getActiveRoute } from "./activeRoute";
import { getRoot } from "./openInTab";

/**
 * Returns a function that tells whether the user is still on the same screen. Without it, work that ends late would
 * take the user away from another one.
 */
export function watchPlace(
  navigation: Pick<NavigationProp<ParamListBase>, "getParent" | "getState">,
): () => boolean {
  const getKey = () => getActiveRoute(getRoot(navigation).getState()).key;
  const begun = getKey();
  return () => getKey() === begun;
}
