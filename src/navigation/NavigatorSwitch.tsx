import { selectIsSignedIn } from "#/account/authSection";
import { useAppSelector } from "#/core/state/storeAccess";
import { FacebookSDKSetup } from "#/services/telemetry/FacebookSDKSetup";
import { AmplitudePropertyUpdater } from "#/texts/AmplitudePropertyUpdater";
import { AsyncApp } from "./AsyncApp";
import { SignedOutStack } from "./SignedOutStack";

/** Chooses what fills the screen. */
export function NavigatorSwitch() {
  const isSignedIn = useAppSelector(selectIsSignedIn);
  if (!isSignedIn) return <SignedOutStack />;
  return (
    <>
      <AmplitudePropertyUpdater />
      <FacebookSDKSetup />
      <AsyncApp />
    </>
  );
}
