import { useCallback, useEffect, useRef } from "react";

/**
 * Gives a signal that ends what was begun on a screen when the screen goes away. A slow answer would otherwise
 * sign in somebody who has long gone back, perhaps in the middle of the next user's sign-in.
 */
export function useLeaveSignal(): () => AbortSignal {
  const stay = useRef(new AbortController());
  useEffect(() => {
    // Effects can run again on the same screen.
    if (stay.current.signal.aborted) stay.current = new AbortController();
    return () => stay.current.abort();
  }, []);
  return useCallback(() => stay.current.signal, []);
}
