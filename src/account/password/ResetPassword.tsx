/*
 * Leads through three steps on one page: mailing a code, verifying it and choosing the new
 * password. The current step is local state and not part of the route, and the address, the code
 * and the password form are held here because each step unmounts when the next one shows. The
 * password step can lead back to the code step for a newly mailed code, after which the verified
 * code is replaced.
 */
import { type RouteProp, useRoute } from "@react-navigation/native";
import { useState } from "react";
import { CodeVerificationHoc } from "#/account/codes/CodeVerificationHoc";
import { ErrorText } from "#/design/page/ErrorText";
import { useMailCode } from "#/account/codes/useMailCode";
import { isValidEmail, normalizeEmail } from "#/services/emailAddress";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { AppTextInput } from "#/design/inputs/AppTextInput";
import { Page } from "#/design/page/Page";
import { AppTextSecondary, SubScreenHeaderText } from "#/design/text/AppText";
import type { RouteParams } from "#/routes/params";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { ResetPasswordView } from "./ResetPasswordView";
import { useNewPassword } from "./useNewPassword";

/**
 * The steps in their usual order. Each value selects one block of the page, so exactly one step is
 * mounted at a time.
 */
const ResetPasswordStep = {
  SendEmail: "sendEmail",
  CodeVerificationStep: "codeVerification",
  ResetPassword: "resetPassword",
} as const;
type ResetPasswordStep = (typeof ResetPasswordStep)[keyof typeof ResetPasswordStep];

/** Replaces a forgotten password. */
export function ResetPassword() {
  // Fills the field on the first render and is not followed afterwards, since it merely seeds the
  // state of typed.
  const given = useRoute<RouteProp<RouteParams, "ResetPassword">>().params?.email;
  // Held above the steps, so both passwords are still there when the user comes back from
  // verifying a new code.
  const form = useNewPassword();
  const [step, setStep] = useState<ResetPasswordStep>(ResetPasswordStep.SendEmail);
  const [code, setCode] = useState("");
  const [typed, setTyped] = useState(given ?? "");
  // Set by an attempt to send and not while typing, so a half-typed address is not marked as
  // wrong.
  const [isInvalid, setIsInvalid] = useState(false);
  // Derived anew in each render. The field keeps the text as typed, while validation, the requests
  // and the later steps use this form.
  const email = normalizeEmail(typed);
  // Serves twice: as the follow-up of the first code request, and as onNewCode when the password
  // step asks for another code.
  const toCode = () => setStep(ResetPasswordStep.CodeVerificationStep);
  const { request, busy, errorKey } = useMailCode("ResetPassword", toCode);
  const headerText = useAppText("resetPassword_header");
  const descriptionText = useAppText("resetPassword_description");
  const emailText = useAppText("email");
  const nextStepText = useAppText("continue");

  // An invalid address ends here without a request, and the mark it sets also selects the error
  // text.
  const sendEmail = async () => {
    if (isValidEmail(email)) await request(email);
    else setIsInvalid(true);
  };

  return (
    <Page isForm>
      {step === ResetPasswordStep.SendEmail && (
        <SendEmailView
          headerText={headerText}
          descriptionText={descriptionText}
          emailText={emailText}
          nextStepText={nextStepText}
          email={typed}
          setEmail={(text) => {
            setTyped(text);
            // The complaint belonged to the text before this edit, so it goes until the next
            // attempt.
            setIsInvalid(false);
          }}
          onSendEmail={sendEmail}
          invalidEmail={isInvalid}
          emailError={isInvalid ? "invalidEmail" : errorKey}
          emailSending={busy}
        />
      )}
      {step === ResetPasswordStep.CodeVerificationStep && (
        <CodeVerificationHoc
          verificationType="ResetPassword"
          email={email}
          onVerificationSuccess={(verified) => {
            // Stored before the step changes, so the password step does not mount with the empty
            // initial code.
            setCode(verified);
            setStep(ResetPasswordStep.ResetPassword);
          }}
        />
      )}
      {step === ResetPasswordStep.ResetPassword && (
        <ResetPasswordView email={email} verificationCode={code} form={form} onNewCode={toCode} />
      )}
    </Page>
  );
}

interface SendEmailViewProps {
  headerText: string;
  descriptionText: string;
  emailText: string;
  nextStepText: string;
  /**
   * The text as typed, not the normalized address. Otherwise the field would change under the
   * user's fingers.
   */
  email: string;
  setEmail: (email: string) => void;
  onSendEmail: () => Promise<void>;
  invalidEmail: boolean;
  /**
   * The complaint about an invalid address takes precedence over an error left by the last
   * request.
   */
  emailError?: AppTextKey;
  emailSending: boolean;
}

/**
 * Keeps no state. The keyboard and the button call the same onSendEmail, and the field locks while
 * a request runs.
 */
function SendEmailView(props: SendEmailViewProps) {
  return (
    <>
      <SubScreenHeaderText big>{props.headerText}</SubScreenHeaderText>
      <AppTextSecondary>{props.descriptionText}</AppTextSecondary>
      <AppTextInput
        label={props.emailText}
        value={props.email}
        onChangeText={props.setEmail}
        isValid={!props.invalidEmail}
        disabled={props.emailSending}
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="email"
        inputMode="email"
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={props.onSendEmail}
      />
      <CallToActionButton
        text={props.nextStepText}
        loading={props.emailSending}
        onPress={props.onSendEmail}
      />
      <ErrorText messageKey={props.emailError} />
    </>
  );
}
