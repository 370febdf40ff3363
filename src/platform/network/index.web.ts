import type { Network, NetworkState } from "./types";

const PROBE_TIMEOUT_MS = 5000;
/** Nobody waits for the very first answer, and the start has enough to ask for. */
const FIRST_PROBE_DELAY_MS = 500;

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
    let told = false;
    const tell = (state: NetworkState) => {
      told = true;
      listener(state);
    };
    const tellFirst = (state: NetworkState) => {
      if (!told && listeners.has(tell)) tell(state);
    };
    listeners.add(tell);
    let firstProbe: ReturnType<typeof setTimeout> | undefined;
    if (known.isInternetReachable === null)
      firstProbe = setTimeout(() => void refresh().then(tellFirst), FIRST_PROBE_DELAY_MS);
    else queueMicrotask(() => tellFirst(known));
    return () => {
      clearTimeout(firstProbe);
      listeners.delete(tell);
    };
  },
  refresh,
} satisfies Network;
