import { network } from ".";

/** Calls the listener each time the internet can be reached again. Returns a function that removes the listener. */
export function whenNetworkReturns(listener: () => void): () => void {
  let wasReachable = true;
  return network.subscribe(({ isInternetReachable }) => {
    if (isInternetReachable && !wasReachable) listener();
    wasReachable = isInternetReachable === true;
  });
}
