import { useState } from "react";
import type { VerificationActionType } from "#/account/session/VerificationActionType";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import type { AppTextKey } from "#/texts/AppTextKey";
import { mailCode } from "./mailedCodes";

/** Requests a code by mail, with state for the button and the error text. */
export function useMailCode(type: VerificationActionType, onMailed: () => void) {
  const { run, busy } = useOneAtATime();
  const [errorKey, setErrorKey] = useState<AppTextKey>();
  const request = (email?: string) =>
    run(async () => {
      setErrorKey(undefined);
      if (await mailCode(type, email)) onMailed();
      else setErrorKey("clinicUnknownError");
    });
  return { request, busy, errorKey };
}
