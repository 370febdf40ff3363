import { useEffect, useRef } from "react";
import { selectIsSignedIn } from "#/account/authSection";
import { useFinishAccountSetup } from "#/account/setup/useFinishAccountSetup";
import { useAppSelector } from "#/state/storeAccess";
import type { RootState } from "#/state/RootState";
import { beginHistory } from "#/design/overlays/browserBack";
import { selectUserInfo } from "#/organization/accountSection";
import { FacebookSDKSetup } from "#/services/telemetry/FacebookSDKSetup";
import { AmplitudePropertyUpdater } from "#/texts/AmplitudePropertyUpdater";
import { AsyncApp } from "./AsyncApp";
import { Gallery, isGalleryAddress } from "./Gallery";

// Part of the first load, since new users start there, but only run when they are needed.
const signedOut = () => require("./AccountNavigator") as typeof import("./AccountNavigator");
const setUp = () =>
  require("#/account/setup/AccountSetup") as typeof import("#/account/setup/AccountSetup");

/** False without a user record, since nothing is known to be missing. */
function selectIsSetupUnfinished(state: RootState): boolean {
  const user = selectUserInfo(state);
  return (
    selectIsSignedIn(state) &&
    !!user &&
    user.isAccountSetupCompleted !== true &&
    user.isClinicAccount !== true
  );
}

function useOwnHistory(isSignedIn: boolean) {
  const wasSignedIn = useRef(isSignedIn);
  useEffect(() => {
    if (wasSignedIn.current !== isSignedIn) beginHistory();
    wasSignedIn.current = isSignedIn;
  }, [isSignedIn]);
}

/** Shows the signed-out screens, the account setup or the main app. */
export function NavigatorSwitch() {
  const isSignedIn = useAppSelector(selectIsSignedIn);
  const isSetupUnfinished = useAppSelector(selectIsSetupUnfinished);
  const setup = useFinishAccountSetup(isSetupUnfinished);
  useOwnHistory(isSignedIn);
  if (isGalleryAddress) return <Gallery />;
  if (!isSignedIn) {
    const { AccountNavigator } = signedOut();
    return <AccountNavigator />;
  }
  if (isSetupUnfinished && !setup.isLeftForLater) {
    const { AccountSetup } = setUp();
    return <AccountSetup {...setup} />;
  }
  return (
    <>
      <AmplitudePropertyUpdater />
      <FacebookSDKSetup />
      <AsyncApp />
    </>
  );
}
