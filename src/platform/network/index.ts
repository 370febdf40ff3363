import NetInfo, { type NetInfoState } from "@react-native-community/netinfo";
import type { Network, NetworkState } from "./types";

let known: NetworkState = {
  isConnected: null,
  isInternetReachable: null,
  type: "unknown",
  cellularGeneration: null,
};

function take(state: NetInfoState): NetworkState {
  const { isConnected, isInternetReachable, type } = state;
  const cellularGeneration = state.type === "cellular" ? state.details.cellularGeneration : null;
  known = { isConnected, isInternetReachable, type, cellularGeneration };
  return known;
}

NetInfo.addEventListener(take);

export const network = {
  current: () => known,
  subscribe: (listener) => NetInfo.addEventListener((state) => listener(take(state))),
  refresh: async () => take(await NetInfo.refresh()),
} satisfies Network;
