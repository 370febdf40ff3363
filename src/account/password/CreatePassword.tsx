/*
 * Leads a signed-in user through three steps: mail a code to their own address, verify it, then
 * choose a password. The step in state decides which view is shown, and each view reports back
 * through a callback that moves it on. The verified code and the password form are held here,
 * above the steps, because the last view needs both. Without an email address the flow can't work,
 * so the screen closes itself.
 */
import { useNavigation } from "@react-navigation/native";
import { useEffect, useState } from "react";
import { CodeVerificationHoc } from "#/account/codes/CodeVerificationHoc";
import { ErrorText } from "#/design/page/ErrorText";
import { OwnAddress } from "#/account/codes/OwnAddress";
import { useMailCode } from "#/account/codes/useMailCode";
import { useAppSelector } from "#/state/storeAccess";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { Page } from "#/design/page/Page";
import { AppTextSecondary, SubScreenHeaderText } from "#/design/text/AppText";
import { selectUserInfo } from "#/organization/accountSection";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { useAppText } from "#/texts/appText";
import { CreatePasswordView } from "./CreatePasswordView";
import { useNewPassword } from "./useNewPassword";

const CreatePasswordStep = {
  SendEmail: "sendEmail",
  CodeVerificationStep: "codeVerification",
  CreatePassword: "createPassword",
} as const;
type CreatePasswordStep = (typeof CreatePasswordStep)[keyof typeof CreatePasswordStep];

/** Sets a password for an account that has none, such as one made with Google. */
export function CreatePassword() {
  const navigation = useNavigation<AppNavigation>();
  const user = useAppSelector(selectUserInfo);
  // Created above the steps, so what it holds outlasts a return to the code step, which unmounts
  // the password view.
  const form = useNewPassword();
  const [step, setStep] = useState<CreatePasswordStep>(CreatePasswordStep.SendEmail);
  const [code, setCode] = useState("");
  const email = user?.email;
  // A null user is merely not there yet: the screen stays, blank, and waits. Only a user who is
  // present without an address makes it close.
  const hasNoAddress = user !== null && !email;

  // Leaving is navigation, a side effect, so it happens after rendering and not during it.
  useEffect(() => {
    if (hasNoAddress) leaveScreen(navigation);
  }, [hasNoAddress, navigation]);
  // Has to stay below the hooks, which must run in the same order on every render. From here on
  // the address is known to be set.
  if (!email) return null;

  // Used twice: after the mail is sent, and when the password view asks for a new code. The latter
  // returns to verification, not to the first step.
  const toCode = () => setStep(CreatePasswordStep.CodeVerificationStep);
  return (
    <Page isForm>
      {step === CreatePasswordStep.SendEmail && (
        <SendEmailView userEmail={email} onEmailSent={toCode} />
      )}
      {step === CreatePasswordStep.CodeVerificationStep && (
        <CodeVerificationHoc
          verificationType="ResetPassword"
          email={email}
          onVerificationSuccess={(verified) => {
            // Both updates are made in one go, so the password view has the code from its first
            // render.
            setCode(verified);
            setStep(CreatePasswordStep.CreatePassword);
          }}
        />
      )}
      {step === CreatePasswordStep.CreatePassword && (
        <CreatePasswordView email={email} verificationCode={code} form={form} onNewCode={toCode} />
      )}
    </Page>
  );
}

/**
 * Mails the code only on a press, not on opening. Its callback moves the flow on, while a failure
 * shows below the button and leaves the user on this step.
 */
function SendEmailView(props: { userEmail: string; onEmailSent: () => void }) {
  const { request, busy, errorKey } = useMailCode("ResetPassword", props.onEmailSent);
  return (
    <>
      <SubScreenHeaderText big>{useAppText("createPassword")}</SubScreenHeaderText>
      <AppTextSecondary>{useAppText("createPassword_description1")}</AppTextSecondary>
      <AppTextSecondary>{useAppText("createPassword_description2")}</AppTextSecondary>
      <OwnAddress email={props.userEmail} />
      <CallToActionButton
        text={useAppText("continue")}
        loading={busy}
        onPress={() => request(props.userEmail)}
      />
      <ErrorText messageKey={errorKey} />
    </>
  );
}
