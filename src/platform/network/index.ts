import NetInfo, { type NetInfoState } from "@react-native-community/netinfo";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { target } from "#/platform/target";
import { Watched } from "../Watched";
import type { Network, NetworkState } from "./types";

const PROBE_TIMEOUT_MS = 5000;
const backend = `${process.env.EXPO_PUBLIC_API_BASE_URL}/`;

const known = new Watched<NetworkState>({
  isConnected: null,
  isInternetReachable: null,
  type: "unknown",
  cellularGeneration: null,
});

const doesBackendAnswer = () =>
  withinLimit(fetch(backend, { method: "HEAD", cache: "no-store" }), PROBE_TIMEOUT_MS).then(
    () => true,
    () => false,
  );

function update(change: Partial<NetworkState>): void {
  const before = known.get();
  const after = { ...before, ...change };
  const isNews = Object.entries(after).some(
    ([name, value]) => before[name as keyof NetworkState] !== value,
  );
  if (isNews) known.set(after);
}

async function askBackend(): Promise<void> {
  const isInternetReachable = await doesBackendAnswer();
  if (known.get().isConnected) update({ isInternetReachable });
}

function take(state: NetInfoState): void {
  const { isConnected, type } = state;
  const cellularGeneration = state.type === "cellular" ? state.details.cellularGeneration : null;
  // Android checks its maker's servers, which a hospital may block. So the app's backend decides.
  const isDoubted = target === "android" && isConnected && state.isInternetReachable === false;
  const isInternetReachable = state.isInternetReachable ?? null;
  update({ isConnected, type, cellularGeneration, ...(!isDoubted && { isInternetReachable }) });
  if (isDoubted) void askBackend();
}

// Only used on iPhones, where the package polls this address while nothing answers.
NetInfo.configure({
  reachabilityUrl: backend,
  reachabilityTest: async () => true,
  reachabilityRequestTimeout: PROBE_TIMEOUT_MS,
});
NetInfo.addEventListener(take);

export const network = {
  current: known.get,
  subscribe: (listener) => {
    const tell = () => listener(known.get());
    if (known.get().isConnected !== null) tell();
    return known.subscribe(tell);
  },
  // Not the package's own `refresh`, which returns before the check is done.
  refresh: async () => {
    const state = await NetInfo.fetch();
    if (!state.isConnected) take(state);
    else {
      update({ isConnected: true });
      await askBackend();
    }
    return known.get();
  },
} satisfies Network;
