import { createContext, useContext, useEffect } from "react";
import { Watched } from "#/platform/Watched";

/** True for what is drawn over all screens, and not in one of them. */
export const AboveScreens = createContext(false);

/** How many layers lie over the screens and keep them from being used. */
export const coveringLayers = new Watched(0);

export function useCovering(isCovering: boolean): void {
  const isAbove = useContext(AboveScreens);
  useEffect(() => {
    if (!isCovering || !isAbove) return undefined;
    coveringLayers.set(coveringLayers.get() + 1);
    return () => coveringLayers.set(coveringLayers.get() - 1);
  }, [isCovering, isAbove]);
}
