import { useCallback, useEffect, useRef } from "react";

/**
 * Gives a signal that aborts when the screen closes. Otherwise a slow answer could sign in a user who has gone
 * back.
 */
export function useLeaveSignal(): () => AbortSignal {
  const stay = useRef(new AbortController());
  useEffect(() => {
    // React may run effects twice on the same screen.
    if (stay.current.signal.aborted) stay.current = new AbortController();
    return () => stay.current.abort();
  }, []);
  return useCallback(() => stay.current.signal, []);
}
