import { useLayoutEffect } from "react";
import { useAppDispatch } from "#/state/storeAccess";
import { setAppFinishedLoading } from "#/state/uiSection";
import { GlobalComponentsWrapper } from "./GlobalComponentsWrapper";
import { NavigatorSwitch } from "./NavigatorSwitch";

/** The innermost step of the start: from here on the app is there. */
export function NavigationProvider() {
  const dispatch = useAppDispatch();
  // Before it is painted, so that the splash screen is gone in the same frame.
  useLayoutEffect(() => {
    dispatch(setAppFinishedLoading());
  }, [dispatch]);
  return (
    <>
      <NavigatorSwitch />
      <GlobalComponentsWrapper />
    </>
  );
}
