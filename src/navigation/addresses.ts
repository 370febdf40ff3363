import {
  getStateFromPath,
  type InitialState,
  type NavigationState,
  type PartialState,
} from "@react-navigation/native";
import { GlobalRoutes, Routes } from "#/routes/routes";
import { readAddressParams, writeAddressParams } from "./addressParams";
import { getWantedAddress, withOneSlash } from "./wantedAddress";
import { NO_MATCH, webLinkingConfig, type AddressTable } from "./webLinkingConfig";

type OpenScreens = PartialState<NavigationState>;
type OpenScreen = OpenScreens["routes"][number];

/** The screens that an address opens, with the tab's first one beneath. */
export function readAddress(address: string): OpenScreens {
  // Nearly every start begins here, and reading the table for the first time is slow.
  if (address === "/") return { routes: [{ name: GlobalRoutes.Tabs }] };
  const path = withOneSlash(address);
  const unknown: OpenScreens = { routes: [{ name: NO_MATCH, path }] };
  let state: OpenScreens | undefined;
  try {
    state = getStateFromPath(path, webLinkingConfig);
  } catch {
    // An invalid address, such as one with a stray percent sign.
  }
  if (!state) return unknown;
  const query = new URLSearchParams(address.replace(/^[^?]*/, "").replace(/#.*$/, ""));
  return withParams(state, query);
}

function withParams(state: OpenScreens, query: URLSearchParams): OpenScreens {
  const last = state.routes.length - 1;
  const routes = state.routes.map((route, index): OpenScreen => {
    if (index !== last) return route;
    if (route.state) return { ...route, state: withParams(route.state, query) };
    return { ...route, params: readAddressParams(route.name, query) };
  });
  return { ...state, routes } as OpenScreens;
}

/** The address to show. A screen without its own has that of the screen beneath. */
export function writeAddress(state: InitialState): string {
  // Signed-out screens have no addresses. The one that the user opened is kept until they have signed in.
  if (state.routeNames?.includes(Routes.LandingScreen)) return getWantedAddress() ?? "/";
  return findAddress(state, webLinkingConfig.screens, "") || "/";
}

function findAddress(state: InitialState, table: AddressTable, above: string): string | undefined {
  const index = state.index ?? state.routes.length - 1;
  const candidates =
    state.type === "tab"
      ? state.routes.slice(index, index + 1)
      : state.routes.slice(0, index + 1).reverse();
  for (const route of candidates) {
    const entry = table[route.name];
    if (entry === undefined) continue;
    if (route.name === NO_MATCH) return route.path ?? "/";
    const { path, exact, screens } = typeof entry === "string" ? { path: entry } : entry;
    const here = path === "" ? above : `${exact ? "" : above}/${path}`;
    if (!screens) return (here || "/") + writeAddressParams(route.name, route.params);
    return (route.state && findAddress(route.state, screens, here)) ?? here;
  }
  return undefined;
}
