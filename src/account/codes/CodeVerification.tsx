import { useEffect, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { ErrorBox } from "#/account/ErrorBox";
import type { VerificationActionType } from "#/account/session/VerificationActionType";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { AppTextHeaderBold, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { CODE_LENGTH } from "./codeCells";
import { CodeInput } from "./CodeInput";
import { checkCode, mailCodeAgain } from "./mailedCodes";
import { ResendLine } from "./ResendLine";
import { useCountdown } from "./useCountdown";

const SECONDS_UNTIL_RESEND = 30;

export interface CodeVerificationProps {
  email: string;
  verificationType: VerificationActionType;
  /** Called with the right code. May give back the key of an error text, which is then shown. */
  onVerificationSuccess: (
    code: string,
    email: string,
  ) => void | Promise<AppTextKey | void | undefined>;
  onVerificationSuccessLoading?: boolean;
  /** Whether the code has been used already, and only the steps after it have to be repeated. */
  isSpent?: (code: string) => boolean;
}

/** Asks for the code that was mailed to an address, and checks it. */
export function CodeVerification({
  email,
  verificationType,
  onVerificationSuccess,
  onVerificationSuccessLoading = false,
  isSpent,
}: CodeVerificationProps) {
  const [code, setCode] = useState("");
  const [mailedCodes, setMailedCodes] = useState(1);
  const [errorKey, setErrorKey] = useState<AppTextKey>();
  // Also covers the follow-up: otherwise the sixth digit, the return key and the button could send two requests.
  const { run: runCheck, busy: isVerifying } = useOneAtATime();
  const { run: runResend, busy: isResending } = useOneAtATime();
  const { secondsLeft, restart } = useCountdown(SECONDS_UNTIL_RESEND);
  const hasVerifiedByItself = useRef(false);
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  const verify = async (typed: string) => {
    if (typed.length !== CODE_LENGTH || onVerificationSuccessLoading) return;
    await runCheck(async () => {
      setErrorKey(undefined);
      const refusal = isSpent?.(typed)
        ? undefined
        : await checkCode(verificationType, email, typed);
      // The user has left the screen meanwhile.
      if (!isShown.current) return;
      setErrorKey(refusal ?? ((await onVerificationSuccess(typed, email)) || undefined));
    });
  };

  const changeCode = (next: string) => {
    setCode(next);
    if (next === "") setErrorKey(undefined);
    else if (!hasVerifiedByItself.current) {
      hasVerifiedByItself.current = true;
      void verify(next);
    }
  };

  const resend = () =>
    runResend(async () => {
      const isMailed = await mailCodeAgain(verificationType, email);
      setErrorKey(isMailed ? undefined : "clinicUnknownError");
      if (!isMailed) return;
      restart();
      // The new code replaces the old one.
      setCode("");
      setMailedCodes((mailed) => mailed + 1);
      hasVerifiedByItself.current = false;
    });

  return (
    <View style={styles.step}>
      <AppTextHeaderBold role="heading" style={styles.centred}>
        {useAppText("verifyEmail")}
      </AppTextHeaderBold>
      <View>
        <AppTextSecondary style={styles.centred}>
          {useAppText("codeVerification_description")}
        </AppTextSecondary>
        <AppTextSecondary fontSizeMultiplier={1} style={[styles.centred, styles.address]}>
          {email}
        </AppTextSecondary>
      </View>
      <CodeInput
        key={mailedCodes}
        codeLength={CODE_LENGTH}
        onCodeChange={changeCode}
        verifyCode={() => void verify(code)}
      />
      <View style={styles.error}>
        <ErrorBox messageKey={errorKey} />
      </View>
      <CallToActionButton
        text={useAppText("continue")}
        disabled={code.length !== CODE_LENGTH}
        loading={isVerifying || onVerificationSuccessLoading}
        onPress={() => verify(code)}
      />
      <ResendLine
        secondsLeft={secondsLeft}
        loading={isResending}
        disabled={isVerifying || onVerificationSuccessLoading}
        onPress={resend}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  step: { gap: 20 },
  // A hidden box leaves no gap of its own.
  error: { marginVertical: -10 },
  centred: { textAlign: "center" },
  address: { color: atomColors.N100Black, fontWeight: atomTypography.weight.heavy800 },
});
