import NetInfo, { type NetInfoState } from "@react-native-community/netinfo";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import type { Network, NetworkState } from "./types";

const PROBE_TIMEOUT_MS = 5000;
const backend = `${process.env.EXPO_PUBLIC_API_BASE_URL}/`;

let known: NetworkState = {
  isConnected: null,
  isInternetReachable: null,
  type: "unknown",
  cellularGeneration: null,
};

function take(state: NetInfoState): NetworkState {
  const { isConnected, type } = state;
  const cellularGeneration = state.type === "cellular" ? state.details.cellularGeneration : null;
  const isInternetReachable = state.isInternetReachable ?? null;
  known = { isConnected, isInternetReachable, type, cellularGeneration };
  return known;
}

// Android judges for itself. iPhones ask somebody, and other companies' addresses may be blocked where ours is not.
NetInfo.configure({
  reachabilityUrl: backend,
  reachabilityTest: async () => true,
  reachabilityRequestTimeout: PROBE_TIMEOUT_MS,
});
NetInfo.addEventListener(take);

const doesBackendAnswer = () =>
  withinLimit(fetch(backend, { method: "HEAD", cache: "no-store" }), PROBE_TIMEOUT_MS).then(
    () => true,
    () => false,
  );

export const network = {
  current: () => known,
  subscribe: (listener) => NetInfo.addEventListener((state) => listener(take(state))),
  // The package's own `refresh` answers before it has asked.
  refresh: async () => {
    if (!take(await NetInfo.fetch()).isConnected) return known;
    const isInternetReachable = await doesBackendAnswer();
    known = { ...known, isInternetReachable };
    return known;
  },
} satisfies Network;
