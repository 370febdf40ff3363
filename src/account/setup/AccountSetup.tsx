/*
 * Chooses what a new user sees while the account setup is unfinished. The state comes in as props
 * from useFinishAccountSetup, and the order of the checks matters: a running request hides
 * everything else, then comes an error, then the open question about marketing mails. Agreeing or
 * declining there calls finishAccountSetup, which leads back to the first case.
 */
import type { ReactNode } from "react";
import { LeaveButton } from "#/account/LeaveButton";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { TextButton } from "#/design/buttons/TextButton";
import { LoadingOverlay, useIsLongWait } from "#/design/overlays/LoadingOverlay";
import { OfflinePicture } from "#/design/pictures/OfflinePicture";
import { MessageScreen } from "#/design/states/MessageScreen";
import { selectIsMdmLoggedIn } from "#/organization/accountSection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { EmailMarketingConsent } from "./EmailMarketingConsent";
import type { useFinishAccountSetup } from "./useFinishAccountSetup";

/** Finishes a new account before the app opens. */
export function AccountSetup(setup: ReturnType<typeof useFinishAccountSetup>) {
  const { finishAccountSetup, isFinishingAccountSetup } = setup;
  const failure = useAppText("clinicUnknownError");
  const tryAgain = useAppText("tryAgain");
  const notNow = useAppText("notNow");
  // A managed device signs in by itself, and its user doesn't know the password.
  const isMdmLoggedIn = useAppSelector(selectIsMdmLoggedIn);
  // Shared by the long wait and the error screen, so that neither is a dead end.
  const waysOn = (
    <>
      <TextButton text={notNow} buttonVariation="secondary" onPress={setup.leaveForLater} />
      {!isMdmLoggedIn && <LeaveButton />}
    </>
  );
  // Comes before the error check so that a retry shows the wait at once.
  if (isFinishingAccountSetup) return <Finishing waysOn={waysOn} />;
  if (setup.hasFinishError)
    return (
      <MessageScreen picture={<OfflinePicture />} message={failure} isAlert>
        <CallToActionButton text={tryAgain} onPress={finishAccountSetup} />
        {waysOn}
      </MessageScreen>
    );
  if (setup.needsMarketingConsent)
    return <EmailMarketingConsent onCompleted={finishAccountSetup} onLater={setup.leaveForLater} />;
  // Nothing runs, failed or needs an answer: this covers the moment before the hook starts its
  // automatic run, and the one after a success until the app opens.
  return <LoadingOverlay />;
}

function Finishing({ waysOn }: { waysOn: ReactNode }) {
  // The ways on appear only once the wait is long, so a quick answer doesn't make buttons flash
  // up.
  return <LoadingOverlay>{useIsLongWait() ? waysOn : null}</LoadingOverlay>;
}
