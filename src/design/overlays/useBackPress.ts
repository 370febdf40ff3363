import { useEffect, useEffectEvent } from "react";
import { onBackPress } from "#/platform/backButton";
import "./browserBack";

/**
 * The back key of phones, Escape and the browser's back button. The handler that came last is asked
 * first; one that gives true has used the press.
 */
export function useBackPress(handler: () => boolean, enabled = true): void {
  const handle = useEffectEvent(handler);
  useEffect(() => (enabled ? onBackPress(() => handle()) : undefined), [enabled]);
}
