import { LeaveButton } from "#/account/LeaveButton";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { LoadingOverlay, useIsLongWait } from "#/design/overlays/LoadingOverlay";
import { OfflinePicture } from "#/design/pictures/OfflinePicture";
import { MessageScreen } from "#/design/states/MessageScreen";
import { useAppText } from "#/texts/appText";
import { EmailMarketingConsent } from "./EmailMarketingConsent";
import type { useFinishAccountSetup } from "./useFinishAccountSetup";

/** What the owner of a new account sees before the app itself. */
export function AccountSetup(setup: ReturnType<typeof useFinishAccountSetup>) {
  const { finishAccountSetup, isFinishingAccountSetup } = setup;
  const failure = useAppText("clinicUnknownError");
  const tryAgain = useAppText("tryAgain");
  if (isFinishingAccountSetup) return <Finishing />;
  if (setup.hasFinishError)
    return (
      <MessageScreen picture={<OfflinePicture />} message={failure} isAlert>
        <CallToActionButton text={tryAgain} onPress={finishAccountSetup} />
        <LeaveButton />
      </MessageScreen>
    );
  if (setup.needsMarketingConsent)
    return <EmailMarketingConsent onCompleted={finishAccountSetup} />;
  return <LoadingOverlay />;
}

const Finishing = () => <LoadingOverlay>{useIsLongWait() ? <LeaveButton /> : null}</LoadingOverlay>;
