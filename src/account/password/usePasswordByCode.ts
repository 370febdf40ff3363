import { useState } from "react";
import { readRefusal } from "#/account/codes/mailedCodes";
import { getErrorFeedbackMessageKey } from "#/texts/failureTexts";
import { useOneAtATime } from "#/account/session/useOneAtATime";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { callLmrApi, Methods } from "#/services/backendClient";
import type { AppTextKey } from "#/texts/AppTextKey";
import type { NewPassword } from "./useNewPassword";

interface PasswordRequest {
  email: string;
  password: string;
  verificationCode: string;
}

async function setPassword(data: PasswordRequest): Promise<AppTextKey | undefined> {
  try {
    const response = await callLmrApi(ApiEndpoints.resetPassword(), {
      method: Methods.POST,
      data,
    });
    return response.ok ? undefined : getErrorFeedbackMessageKey(await readRefusal(response));
  } catch {
    return "clinicUnknownError";
  }
}

interface PasswordByCode {
  email: string;
  verificationCode: string;
  form: NewPassword;
  onSet: () => Promise<void> | void;
}

/** Sets the password of whoever holds the code that was mailed to the address. */
export function usePasswordByCode({ email, verificationCode, form, onSet }: PasswordByCode) {
  const { run, busy } = useOneAtATime();
  const [errorKey, setErrorKey] = useState<AppTextKey>();

  const submit = () =>
    run(async () => {
      if (form.isDone) return;
      setErrorKey(undefined);
      if (!form.passesCheck()) return;
      const refusal = await setPassword({ email, password: form.password, verificationCode });
      setErrorKey(refusal);
      if (refusal) return;
      await onSet();
      form.finish();
    });

  return { submit, busy, errorKey };
}

/** Choosing a password can take longer than the code holds. */
export const isCodeRefused = (errorKey?: AppTextKey): boolean =>
  errorKey === "codeVerification_expiredCode" || errorKey === "codeVerification_invalidCode";
