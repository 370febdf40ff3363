import type { Network, NetworkState } from "./types";

const PROBE_TIMEOUT_MS = 5000;

const listeners = new Set<(state: NetworkState) => void>();
let known: NetworkState = stateFor(null);
let probing: Promise<NetworkState> | null = null;

function stateFor(isInternetReachable: boolean | null): NetworkState {
  const isConnected = navigator.onLine;
  return {
    isConnected,
    isInternetReachable: isConnected ? isInternetReachable : false,
    type: isConnected ? "unknown" : "none",
    cellularGeneration: null,
  };
}

function take(state: NetworkState): NetworkState {
  const changed =
    state.isConnected !== known.isConnected ||
    state.isInternetReachable !== known.isInternetReachable;
  known = state;
  if (changed) for (const listener of listeners) listener(known);
  return known;
}

/** The browser only knows of a network; whether it leads anywhere shows the page's own server. */
async function probe(): Promise<NetworkState> {
  if (!navigator.onLine) return take(stateFor(false));
  try {
    await fetch(`${location.origin}/`, {
      method: "HEAD",
      cache: "no-store",
      signal: AbortSignal.timeout(PROBE_TIMEOUT_MS),
    });
    return take(stateFor(true));
  } catch {
    return take(stateFor(false));
  }
}

function refresh(): Promise<NetworkState> {
  probing ??= probe().finally(() => {
    probing = null;
  });
  return probing;
}

window.addEventListener("offline", () => take(stateFor(false)));
window.addEventListener("online", () => void refresh());

export const network = {
  current: () => known,
  subscribe: (listener) => {
    listeners.add(listener);
    let told = false;
    const first = (state: NetworkState) => {
      if (!told && listeners.has(listener)) listener(state);
      told = true;
    };
    if (known.isInternetReachable === null) void refresh().then(first);
    else queueMicrotask(() => first(known));
    return () => void listeners.delete(listener);
  },
  refresh,
} satisfies Network;
