import { useRef, useState } from "react";
import { getFailureTextKey } from "#/texts/failureTexts";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { readNothing } from "#/services/answerReaders";
import { type Answer, askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { AppTextKey } from "#/texts/AppTextKey";
import type { NewPassword } from "./useNewPassword";

interface PasswordRequest {
  email: string;
  password: string;
  verificationCode: string;
}

const setPassword = (data: PasswordRequest): Promise<Answer<void>> =>
  askBackend(ApiEndpoints.resetPassword(), readNothing, { method: Methods.POST, data });

interface PasswordByCode {
  email: string;
  verificationCode: string;
  form: NewPassword;
  onSet: () => Promise<void> | void;
}

/** Sets a new password with the code that was mailed to the address. */
export function usePasswordByCode({ email, verificationCode, form, onSet }: PasswordByCode) {
  const { run, busy } = useOneAtATime();
  const [errorKey, setErrorKey] = useState<AppTextKey>();
  const lostPassword = useRef<string>(undefined);

  const submit = () =>
    run(async () => {
      if (form.isDone) return;
      setErrorKey(undefined);
      if (!form.passesCheck()) return;
      const { password } = form;
      const answer = await setPassword({ email, password, verificationCode });
      // The code was right before. If it is refused now, an earlier request, whose answer was lost, has used it.
      const wasSet =
        !answer.ok && lostPassword.current === password && answer.key === "InvalidVerificationCode";
      if (!answer.ok && !wasSet) {
        if (answer.why === "unreachable") lostPassword.current = password;
        setErrorKey(getFailureTextKey(answer, answer.status ? undefined : "clinicUnknownError"));
        return;
      }
      await onSet();
      form.finish();
    });

  return { submit, busy, errorKey };
}

/** The code can expire while the user chooses a password. */
export const isCodeRefused = (errorKey?: AppTextKey): boolean =>
  errorKey === "codeVerification_expiredCode" || errorKey === "codeVerification_invalidCode";
