/*
 * Puts the password fields, the submit button and the error line together for a user who already
 * holds a mailed code. Both the button and the keyboard run the submit of usePasswordByCode, which
 * checks the form, sends the request, awaits onSet and then finishes the form. A finished form
 * swaps the submit button for doneButton. If the code is refused, a line for requesting another
 * one appears.
 */
import type { ReactNode } from "react";
import { ErrorText } from "#/design/page/ErrorText";
import { ResendLine } from "#/account/codes/ResendLine";
import { useMailCode } from "#/account/codes/useMailCode";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { SubScreenHeaderText } from "#/design/text/AppText";
import { NewPasswordFields } from "./NewPasswordFields";
import type { NewPassword } from "./useNewPassword";
import { isCodeRefused, usePasswordByCode } from "./usePasswordByCode";

/** Props of the last step. The screen holds the typed passwords, so that they survive asking for a new code. */
export interface PasswordStepProps {
  email: string;
  verificationCode: string;
  form: NewPassword;
  onNewCode: () => void;
}

interface PasswordByCodeFormProps extends PasswordStepProps {
  title: string;
  submitText: string;
  /**
   * Reaches the button alone. The keyboard can still submit empty fields, and then the password
   * check ends the attempt before any request.
   */
  disabled?: boolean;
  /**
   * Awaited before the form is marked as done, so doneButton does not appear until it has
   * completed.
   */
  onSet: () => Promise<void> | void;
  doneButton: ReactNode;
  children?: ReactNode;
}

/** Chooses a password once the address is proven. */
export function PasswordByCodeForm(props: PasswordByCodeFormProps) {
  const { email, form, title, submitText, disabled, doneButton, children } = props;
  const { submit, busy, errorKey } = usePasswordByCode(props);
  // Has its own busy flag and error, apart from those of the submit. Its error takes precedence in
  // the error line, while the refused code in errorKey keeps the resend line in place.
  const newCode = useMailCode("ResetPassword", props.onNewCode);
  return (
    <>
      <SubScreenHeaderText big>{title}</SubScreenHeaderText>
      {children}
      <NewPasswordFields form={form} busy={busy} onSubmit={submit} autoFocus />
      {form.isDone ? (
        doneButton
      ) : (
        <CallToActionButton text={submitText} loading={busy} disabled={disabled} onPress={submit} />
      )}
      <ErrorText messageKey={newCode.errorKey ?? errorKey} />
      {isCodeRefused(errorKey) && (
        <ResendLine loading={newCode.busy} onPress={() => newCode.request(email)} />
      )}
    </>
  );
}
