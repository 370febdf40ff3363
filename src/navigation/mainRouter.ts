import type {
  NavigationAction,
  ParamListBase,
  PartialState,
  Router,
  StackNavigationState,
} from "@react-navigation/native";
import { readAddress } from "./addresses";
import { getWantedAddress } from "./wantedAddress";

type State = StackNavigationState<ParamListBase>;

/** A router type of its own, so that no state passes between this stack and the signed-out one. */
const type = "main" as "stack";

/** Starts with the screen whose address the user opened, even if they had to sign in first. */
export function mainRouter<Action extends NavigationAction>(
  stack: Router<State, Action>,
): Partial<Router<State, Action>> {
  return {
    type,
    getRehydratedState: (state, options) =>
      state.stale === false ? state : { ...stack.getRehydratedState(state, options), type },
    getInitialState: (options) => {
      const wanted = getWantedAddress();
      const state =
        wanted === undefined
          ? stack.getInitialState(options)
          : stack.getRehydratedState(readAddress(wanted) as PartialState<State>, options);
      return { ...state, type };
    },
  };
}
