import { Watched } from "../Watched";
import type { Network, NetworkState } from "./types";

const PROBE_TIMEOUT_MS = 5000;
/** The first check isn't urgent, and the start has enough other requests. */
const FIRST_PROBE_DELAY_MS = 500;
/** No event reports that the internet behind a Wi-Fi is back, so it is checked at this interval. */
const RETURN_PROBE_MS = 5000;

const known = new Watched(stateFor(null));
let probing: Promise<NetworkState> | null = null;
let returnProbe: ReturnType<typeof setTimeout> | undefined;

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
  const { isConnected, isInternetReachable } = known.get();
  if (state.isConnected !== isConnected || state.isInternetReachable !== isInternetReachable)
    known.set(state);
  clearTimeout(returnProbe);
  if (state.isConnected && state.isInternetReachable === false)
    returnProbe = setTimeout(() => void refresh(), RETURN_PROBE_MS);
  return known.get();
}

/**
 * The browser only knows whether there is a network. The page's own server shows whether the internet can be reached.
 */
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
  current: known.get,
  subscribe: (listener) => {
    let isFirst = true;
    const tell = () => {
      isFirst = false;
      listener(known.get());
    };
    const tellFirst = () => {
      if (isFirst) tell();
    };
    const stop = known.subscribe(tell);
    let firstProbe: ReturnType<typeof setTimeout> | undefined;
    if (known.get().isInternetReachable === null)
      firstProbe = setTimeout(() => void refresh().then(tellFirst), FIRST_PROBE_DELAY_MS);
    else queueMicrotask(tellFirst);
    return () => {
      clearTimeout(firstProbe);
      isFirst = false;
      stop();
    };
  },
  refresh,
} satisfies Network;
