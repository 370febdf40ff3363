/*
 * Leads through the deletion by holding the current step and the verified code, and drawing one
 * step at a time. Each step reports back through a callback: a mailed code leads to the code
 * entry, and a correct code to the confirmation. From there a newly mailed code leads back to the
 * code entry.
 */
import { useState } from "react";
import { CodeVerificationHoc } from "#/account/codes/CodeVerificationHoc";
import { ErrorText } from "#/design/page/ErrorText";
import { useMailCode } from "#/account/codes/useMailCode";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { Page } from "#/design/page/Page";
import { AppTextSecondary, SubScreenHeaderText } from "#/design/text/AppText";
import { useAppText } from "#/texts/appText";
import { ConfirmDeleteAccount } from "./ConfirmDeleteAccount";

enum DeleteAccountStep {
  SendEmailVerification,
  ConfirmEmailVerification,
  ConfirmDeleteAccount,
}

/** Deletes the account in three steps: request a code, enter it, confirm. */
export function DeleteAccount({ email }: { email: string }) {
  const [step, setStep] = useState(DeleteAccountStep.SendEmailVerification);
  // Kept here because the code entry is unmounted before the confirmation needs the code.
  const [code, setCode] = useState("");
  // Also used by the confirmation. Going back unmounts it, so its error and its record of sent
  // requests start afresh with the next code.
  const toCode = () => setStep(DeleteAccountStep.ConfirmEmailVerification);
  return (
    <Page isForm>
      {step === DeleteAccountStep.SendEmailVerification && (
        <SendEmailVerification onSent={toCode} />
      )}
      {step === DeleteAccountStep.ConfirmEmailVerification && (
        <CodeVerificationHoc
          verificationType="DeleteAccount"
          onVerificationSuccess={(verified) => {
            // Stored along with the step change, so the confirmation never starts with the empty
            // code.
            setCode(verified);
            setStep(DeleteAccountStep.ConfirmDeleteAccount);
          }}
        />
      )}
      {step === DeleteAccountStep.ConfirmDeleteAccount && (
        <ConfirmDeleteAccount email={email} verificationCode={code} onNewCode={toCode} />
      )}
    </Page>
  );
}

/**
 * Moves on only if the mail request succeeds. Otherwise the step stays and shows the error.
 */
function SendEmailVerification({ onSent }: { onSent: () => void }) {
  const { request, busy, errorKey } = useMailCode("DeleteAccount", onSent);
  return (
    <>
      <SubScreenHeaderText big>{useAppText("accountSettings_deleteAccount")}</SubScreenHeaderText>
      <AppTextSecondary>{useAppText("accountSettings_deleteAccountDescription")}</AppTextSecondary>
      <AppTextSecondary>
        {useAppText("accountSettings_deleteAccountEmailVerificationDescription")}
      </AppTextSecondary>
      <CallToActionButton text={useAppText("continue")} loading={busy} onPress={() => request()} />
      <ErrorText messageKey={errorKey} />
    </>
  );
}
