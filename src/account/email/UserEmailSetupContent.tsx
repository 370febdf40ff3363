/*
 * Switches between asking for an address and entering the code mailed to it, and hands a correct
 * code to useAddressFollowUp. The typed address is kept here, as both steps need it. If a first
 * code is wanted, its loading or error state is shown in place of either step until it is mailed.
 * When the follow-up finds the address taken, the view returns to the address step.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { CodeVerificationHoc } from "#/account/codes/CodeVerificationHoc";
import { isCodeMailed, mailCode } from "#/account/codes/mailedCodes";
import { normalizeEmail } from "#/services/emailAddress";
import { Announced } from "#/design/announcements/Announced";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { LoadingOverlay } from "#/design/overlays/LoadingOverlay";
import { Page } from "#/design/page/Page";
import { AppTextHeaderBold, AppTextSecondary } from "#/design/text/AppText";
import type { UserInfo } from "#/services/records";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { SetEmailStep } from "./SetEmailStep";
import { useAddressFollowUp } from "./useAddressFollowUp";

enum EmailSetupStep {
  VerifyEmail,
  SetEmail,
}

interface UserEmailSetupContentProps {
  userInfo: UserInfo;
  onCompleted?: () => Promise<void> | void;
  /** Mails a code to the recorded address as soon as the view is shown. */
  requestConfirmationCode?: boolean;
}

/** Confirms the user's address with a mailed code. Asks for an address first if none is recorded. */
export function UserEmailSetupContent({
  userInfo,
  onCompleted,
  requestConfirmationCode = false,
}: UserEmailSetupContentProps) {
  // Empty if no address is recorded. This decides whether the code is for confirming the recorded
  // address or for changing to a new one.
  const ownEmail = normalizeEmail(userInfo.email ?? "");
  // Only the first render looks at the record here. Later steps follow from the user's actions,
  // even if the record is reloaded.
  const [step, setStep] = useState(
    userInfo.email ? EmailSetupStep.VerifyEmail : EmailSetupStep.SetEmail,
  );
  const [address, setAddress] = useState(userInfo.email ?? "");
  const [errorKey, setErrorKey] = useState<AppTextKey>();
  const { status, request } = useFirstCode(requestConfirmationCode, ownEmail);
  const { followUp, isSpent } = useAddressFollowUp(userInfo, onCompleted);

  // Handles the one refusal that a new code can't solve. It is shown at the address step, so
  // undefined goes back to the code entry, while other refusals are returned for display there.
  const finish = async (code: string, email: string) => {
    const refusal = await followUp(code, email);
    if (refusal !== "email_AlreadyLinked") return refusal;
    setErrorKey(refusal);
    setStep(EmailSetupStep.SetEmail);
    return undefined;
  };

  return (
    <Page isForm>
      {status === "loading" ? (
        <View style={styles.loading}>
          <LoadingOverlay relative transparent />
        </View>
      ) : status === "error" ? (
        <CodeFailure onRetry={request} />
      ) : step === EmailSetupStep.SetEmail ? (
        <SetEmailStep
          address={address}
          setAddress={setAddress}
          errorKey={errorKey}
          setErrorKey={setErrorKey}
          onMailed={() => setStep(EmailSetupStep.VerifyEmail)}
        />
      ) : (
        <CodeVerificationHoc
          email={normalizeEmail(address)}
          verificationType={ownEmail ? "ConfirmEmail" : "UpdateEmail"}
          onVerificationSuccess={finish}
          isSpent={isSpent}
        />
      )}
    </Page>
  );
}

/** Mails a code to the recorded address when the view is shown, unless a valid one was mailed already. */
function useFirstCode(isWantedByView: boolean, email: string) {
  // Decided once, at the first render. Mailing the code changes what isCodeMailed says, and that
  // mustn't alter the decision afterwards.
  const [isWanted] = useState(() => isWantedByView && !isCodeMailed("ConfirmEmail", email));
  const [status, setStatus] = useState<"loading" | "ready" | "error">(
    isWanted ? "loading" : "ready",
  );
  // Effects can run twice on mounting in React's strict mode, which would mail two codes.
  const wasRequested = useRef(false);
  const request = async () => {
    if (email) setStatus("loading");
    // Without an address nothing is mailed and the error shows at once, also on a retry.
    setStatus(email && (await mailCode("ConfirmEmail", email)) ? "ready" : "error");
  };
  // Lets the effect call the current request without depending on it. As a dependency, that
  // function would rerun the effect at each render.
  const begin = useEffectEvent(() => void request());
  useEffect(() => {
    if (!isWanted || wasRequested.current) return;
    wasRequested.current = true;
    begin();
  }, [isWanted]);
  return { status, request };
}

/**
 * Stands in for the code entry, since no code is on its way. A retry runs the same request and
 * shows the loading state again.
 */
function CodeFailure({ onRetry }: { onRetry: () => Promise<void> }) {
  const failure = useAppText("genericError_withTryAgain");
  return (
    <>
      <AppTextHeaderBold role="heading">{useAppText("verifyEmail")}</AppTextHeaderBold>
      <Announced text={failure} isUrgent>
        <AppTextSecondary>{failure}</AppTextSecondary>
      </Announced>
      <CallToActionButton text={useAppText("tryAgain")} onPress={onRetry} />
    </>
  );
}

const styles = StyleSheet.create({ loading: { height: 240, justifyContent: "center" } });
