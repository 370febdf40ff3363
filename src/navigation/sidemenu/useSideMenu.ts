import { useCallback, useMemo, useState } from "react";
import { keyboard } from "#/platform/keyboard";

export interface SideMenuState {
  /** True from the start of the opening to the end of the closing animation. */
  isMenuVisible: boolean;
  isOpen: boolean;
  openMenu: () => void;
  /** Does nothing while the menu is closed. */
  closeMenu: () => void;
  onOutOfSight: () => void;
}

export function useSideMenu(): SideMenuState {
  const [phase, setPhase] = useState<"closed" | "open" | "closing">("closed");
  const openMenu = useCallback(() => {
    keyboard.dismiss();
    setPhase("open");
  }, []);
  const closeMenu = useCallback(() => setPhase((now) => (now === "open" ? "closing" : now)), []);
  const onOutOfSight = useCallback(
    () => setPhase((now) => (now === "closing" ? "closed" : now)),
    [],
  );
  return useMemo(
    () => ({
      isMenuVisible: phase !== "closed",
      isOpen: phase === "open",
      openMenu,
      closeMenu,
      onOutOfSight,
    }),
    [phase, openMenu, closeMenu, onOutOfSight],
  );
}
