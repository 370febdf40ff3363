import { createContext, useContext } from "react";

interface DashboardSideMenuChannel {
  openMenu: () => void;
  /** May be called at any time, also when the menu is closed. */
  closeMenu: () => void;
  isMenuVisible: boolean;
}

/** Lets the screens of the tabs open and close the side menu. */
export const DashboardSideMenuContext = createContext<DashboardSideMenuChannel>({
  openMenu: () => {},
  closeMenu: () => {},
  isMenuVisible: false,
});

export const useDashboardSideMenu = () => useContext(DashboardSideMenuContext);
