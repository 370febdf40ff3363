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

/** A kind of its own: what was open while signed out is then never taken over, nor the other way round. */
const type = "main" as "stack";

/** Begins with the screen that the user came for, if signing in had to come first. */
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
