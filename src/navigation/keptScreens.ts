import type { InitialState, NavigationState, PartialState } from "@react-navigation/native";
import { GlobalRoutes } from "#/routes/routes";
import { keepInTab, recallFromTab } from "#/state/keptInTab";
import { readAddress, writeAddress } from "./addresses";
import { webLinkingConfig } from "./webLinkingConfig";

type OpenScreens = PartialState<NavigationState>;

const exchangeRoutes: string[] = [
  GlobalRoutes.LiveTranslateInput,
  GlobalRoutes.LiveTranslateOutput,
];
const KEY = "screens";
const MOST_KEPT = 10;

/** A page that is loaded neither listens nor talks unasked. */
const onceLoaded: Record<string, unknown> = {
  stale: true,
  inputMode: "text",
  autoStartHandsFree: false,
};

function describeForLater(key: string, value: unknown): unknown {
  if (key in onceLoaded) return onceLoaded[key];
  // Navigators would open once more what their params asked for.
  const isNavigator = typeof value === "object" && value !== null && "state" in value;
  return isNavigator ? { ...value, params: undefined } : value;
}

type Kept = [address: string, screens: OpenScreens];

const recall = () => recallFromTab<Kept[]>(KEY) ?? [];

/**
 * The address to show. An exchange between two people can't be told by an address alone: where it began, and
 * which turn it came from. So this tab remembers what lies open, and a reload leads back into it.
 */
export function showAddress(state: InitialState): string {
  const address = writeAddress(state);
  const shown = state.routes[state.index ?? 0]?.name ?? "";
  // Links are asked for as well, for screens that aren't open. And a screen may show the address of the one beneath.
  if (!state.key || !(shown in webLinkingConfig.screens)) return address;
  const kept = recall();
  const others = kept.filter(([known]) => known !== address);
  if (state.routes.some(({ name }) => exchangeRoutes.includes(name))) {
    const screens = JSON.parse(JSON.stringify(state, describeForLater)) as OpenScreens;
    keepInTab(KEY, [...others, [address, screens]].slice(-MOST_KEPT));
  } else if (others.length < kept.length) keepInTab(KEY, others);
  return address;
}

/** What an address opens: what this tab remembers of it, or else what it says itself. */
export const openAddress = (address: string): OpenScreens =>
  recall().find(([known]) => known === address)?.[1] ?? readAddress(address);
