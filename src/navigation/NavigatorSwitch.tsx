import { AccountNavigator } from "#/account/AccountNavigator";
import { selectIsSignedIn } from "#/account/authSection";
import { useAppSelector } from "#/core/state/storeAccess";
import { FacebookSDKSetup } from "#/services/telemetry/FacebookSDKSetup";
import { AmplitudePropertyUpdater } from "#/texts/AmplitudePropertyUpdater";
import { AsyncApp } from "./AsyncApp";

/** Chooses what fills the screen. */
export function NavigatorSwitch() {
  const isSignedIn = useAppSelector(selectIsSignedIn);
  if (!isSignedIn) return <AccountNavigator />;
  return (
    <>
      <AmplitudePropertyUpdater />
      <FacebookSDKSetup />
      <AsyncApp />
    </>
  );
}
