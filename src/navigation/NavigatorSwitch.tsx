import { useEffect, useRef } from "react";
import { AccountNavigator } from "#/account/AccountNavigator";
import { selectIsSignedIn } from "#/account/authSection";
import { AccountSetup } from "#/account/setup/AccountSetup";
import { useFinishAccountSetup } from "#/account/setup/useFinishAccountSetup";
import { useAppSelector } from "#/core/state/storeAccess";
import type { RootState } from "#/core/store";
import { beginHistory } from "#/design/overlays/browserBack";
import { selectUserInfo } from "#/organization/accountSection";
import { FacebookSDKSetup } from "#/services/telemetry/FacebookSDKSetup";
import { AmplitudePropertyUpdater } from "#/texts/AmplitudePropertyUpdater";
import { AsyncApp } from "./AsyncApp";
import { Gallery, isGalleryAddress } from "./Gallery";

/** Without a user record nothing is known to be missing. */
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

/** Chooses what fills the screen. */
export function NavigatorSwitch() {
  const isSignedIn = useAppSelector(selectIsSignedIn);
  const isSetupUnfinished = useAppSelector(selectIsSetupUnfinished);
  const setup = useFinishAccountSetup(isSetupUnfinished);
  useOwnHistory(isSignedIn);
  if (isGalleryAddress) return <Gallery />;
  if (!isSignedIn) return <AccountNavigator />;
  if (isSetupUnfinished) return <AccountSetup {...setup} />;
  return (
    <>
      <AmplitudePropertyUpdater />
      <FacebookSDKSetup />
      <AsyncApp />
    </>
  );
}
