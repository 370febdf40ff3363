import { useEffect } from "react";
import { useAppDispatch } from "#/core/state/storeAccess";
import { setAppFinishedLoading } from "#/core/state/uiSection";
import { GlobalComponentsWrapper } from "./GlobalComponentsWrapper";
import { NavigatorSwitch } from "./NavigatorSwitch";

/** The innermost step of the start: from here on the app is there. */
export function NavigationProvider() {
  const dispatch = useAppDispatch();
  useEffect(() => {
    dispatch(setAppFinishedLoading());
  }, [dispatch]);
  return (
    <>
      <NavigatorSwitch />
      <GlobalComponentsWrapper />
    </>
  );
}
