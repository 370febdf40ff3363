import { useEffect, type ReactNode } from "react";
import { AccessibilityListener } from "./AccessibilityListener";
import { useAppDispatch } from "#/state/storeAccess";

export function AccessibilityListeners({ children }: { children: ReactNode }) {
  const dispatch = useAppDispatch();
  useEffect(() => {
    const listener = new AccessibilityListener(dispatch);
    listener.startListeners();
    return () => listener.stopListeners();
  }, [dispatch]);
  return children;
}
