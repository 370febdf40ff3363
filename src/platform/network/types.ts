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
  /**
   * Calls the listener with the current state once it is known, and at every change. Returns a function that removes
   * the listener.
   */
  subscribe(listener: (state: NetworkState) => void): () => void;
  /** Checks again. */
  refresh(): Promise<NetworkState>;
};
