import { createContext, useContext } from "react";

interface DashboardSideMenuChannel {
  openMenu: () => void;
  /** May be called at any time, also when the menu is closed. */
  closeMenu: () => void;
  isMenuVisible: boolean;
}

/** How the tabs' screens reach the side menu, which lies around all of them. */
export const DashboardSideMenuContext = createContext<DashboardSideMenuChannel>({
  openMenu: () => {},
  closeMenu: () => {},
  isMenuVisible: false,
});

export const useDashboardSideMenu = () => useContext(DashboardSideMenuContext);
