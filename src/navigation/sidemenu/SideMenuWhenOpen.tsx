/*
 * Stands in for the menu until its code is there, with a loading view that can be cancelled.
 */
import { useEffect, useState } from "react";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";
import { StillLoading } from "#/design/overlays/StillLoading";
import { loadUntilThere } from "../loadUntilThere";
import type { SideMenuProps } from "./SideMenu";

type Room = typeof import("./SideMenu");
/**
 * Kept outside the component, so that a later mount reuses the same load.
 */
let loading: Promise<Room> | undefined;
const loadMenu = () => (loading ??= loadUntilThere(() => import("./SideMenu")));

/** Loads the menu's code right after the first screen, so that it is there when the menu is opened. */
export function SideMenuWhenOpen({ menu, navigateFromMenu }: SideMenuProps) {
  const { isMenuVisible, isOpen, closeMenu, onOutOfSight } = menu;
  const [room, setRoom] = useState<Room>();
  useEffect(() => runAfterStartupCompletionInteractions(() => void loadMenu().then(setRoom)), []);

  // The menu was closed before its code arrived. No closing animation runs then, so the effect
  // below must report its end, or the loading view would stay.
  const isGivenUp = !room && isMenuVisible && !isOpen;
  useEffect(() => {
    if (isGivenUp) onOutOfSight();
  }, [isGivenUp, onOutOfSight]);

  if (!isMenuVisible) return null;
  if (!room) return <StillLoading onCancel={closeMenu} />;
  return <room.SideMenu menu={menu} navigateFromMenu={navigateFromMenu} />;
}
