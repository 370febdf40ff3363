import { type ReactNode, useEffect, useRef, useState } from "react";
import type { Cancel } from "#/state/startupCompletion";
import { decideStartupLogin } from "./session/startupLogin";
import { useSharedSession } from "./session/useSharedSession";

/** Holds the start back until it is known whether the user is signed in. */
export function LoginValidator({ children }: { children: ReactNode }) {
  const [isValidating, setIsValidating] = useState(true);
  const hasStarted = useRef(false);
  const leftForLater = useRef<Cancel[]>([]);
  useSharedSession();

  useEffect(() => {
    const cancels = leftForLater.current;
    if (!hasStarted.current) {
      hasStarted.current = true;
      const end = () => setIsValidating(false);
      // The app opens even if the decision fails.
      decideStartupLogin((cancel) => cancels.push(cancel)).then(end, end);
    }
    return () => {
      for (const cancel of cancels) cancel();
    };
  }, []);

  return isValidating ? null : children;
}
