import type { NavigationProp, ParamListBase } from "@react-navigation/native";
import { getActiveRoute } from "./activeRoute";
import { getRoot } from "./openInTab";

/**
 * Gives the question whether the user still is on the same screen. What ended late must not lead somebody away who
 * has gone on with something else.
 */
export function watchPlace(
  navigation: Pick<NavigationProp<ParamListBase>, "getParent" | "getState">,
): () => boolean {
  const getKey = () => getActiveRoute(getRoot(navigation).getState()).key;
  const begun = getKey();
  return () => getKey() === begun;
}
