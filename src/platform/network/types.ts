export type NetworkState = {
  /** null while unknown. */
  isConnected: boolean | null;
  /** null while unknown. */
  isInternetReachable: boolean | null;
  /** "wifi", "cellular", "ethernet", "none", "unknown", … */
  type: string;
  /** "3g", "4g", …: known for cellular connections only. */
  cellularGeneration: string | null;
};

export type Network = {
  current(): NetworkState;
  /** Tells every change, and the present state as soon as it is known. Gives the way to end it. */
  subscribe(listener: (state: NetworkState) => void): () => void;
  /** Looks afresh. */
  refresh(): Promise<NetworkState>;
};
