import type { InitialState, NavigationState, PartialState } from "@react-navigation/native";
import { GlobalRoutes } from "#/routes/routes";
import { keepInTab, recallFromTab } from "#/state/keptInTab";
import { readAddress, writeAddress } from "./addresses";

type OpenScreens = PartialState<NavigationState>;

const exchangeRoutes: string[] = [
  GlobalRoutes.LiveTranslateInput,
  GlobalRoutes.LiveTranslateOutput,
];
const KEY = "screens";
const MOST_KEPT = 10;

/** A page that is loaded neither listens nor talks unasked; what was typed is kept apart from the screens. */
const onceLoaded: Record<string, unknown> = {
  stale: true,
  inputMode: "text",
  autoStartHandsFree: false,
  initialText: undefined,
};

function describeForLater(key: string, value: unknown): unknown {
  if (key in onceLoaded) return onceLoaded[key];
  // Navigators would open once more what their params asked for.
  const isNavigator = typeof value === "object" && value !== null && "state" in value;
  return isNavigator ? { ...value, params: undefined } : value;
}

const recall = () => recallFromTab<[address: string, screens: OpenScreens][]>(KEY) ?? [];

/**
 * The address to show. An exchange between two people can't be told by an address alone: where it began, and
 * which turn it came from. So this tab remembers what lies open, and a reload leads back into it.
 */
export function showAddress(state: InitialState): string {
  const address = writeAddress(state);
  const top = state.routes[state.index ?? state.routes.length - 1];
  if (top && exchangeRoutes.includes(top.name)) {
    const screens = JSON.parse(JSON.stringify(state, describeForLater)) as OpenScreens;
    const others = recall().filter(([known]) => known !== address);
    keepInTab(KEY, [...others, [address, screens]].slice(-MOST_KEPT));
  }
  return address;
}

/** What an address opens: what this tab remembers of it, or else what it says itself. */
export const openAddress = (address: string): OpenScreens =>
  recall().find(([known]) => known === address)?.[1] ?? readAddress(address);
