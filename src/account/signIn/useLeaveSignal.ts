import { useCallback, useEffect, useRef } from "react";

/**
 * Gives a signal that ends a request when its screen goes away. A slow answer would otherwise sign in somebody
 * who has long gone back, perhaps in the middle of the next user's sign-in.
 */
export function useLeaveSignal(): () => AbortSignal {
  const current = useRef<AbortController>(undefined);
  useEffect(() => () => current.current?.abort(), []);
  return useCallback(() => {
    current.current = new AbortController();
    return current.current.signal;
  }, []);
}
