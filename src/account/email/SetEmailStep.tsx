/*
 * Checks the typed address and requests a code for it, moving on only when the code is mailed. The
 * address and the error belong to the parent, while this step keeps just the busy state of its
 * request. Both the button and the keyboard's submit key run the same function.
 */
import { ErrorText } from "#/design/page/ErrorText";
import { isValidEmail, normalizeEmail } from "#/services/emailAddress";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { AppTextInput } from "#/design/inputs/AppTextInput";
import { AppTextHeaderBold, AppTextSecondary } from "#/design/text/AppText";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { requestNewAddress } from "./emailRequests";

interface SetEmailStepProps {
  /**
   * The text as typed, not yet normalized. The parent keeps it, so it is still there when the user
   * returns from the code step.
   */
  address: string;
  setAddress: (address: string) => void;
  /**
   * Can be set before this step appears, for instance when the address turned out to be taken
   * after the code was entered.
   */
  errorKey?: AppTextKey;
  setErrorKey: (key?: AppTextKey) => void;
  onMailed: () => void;
}

/** Asks for an address and mails a code to it. */
export function SetEmailStep(props: SetEmailStepProps) {
  const { address, setAddress, errorKey, setErrorKey, onMailed } = props;
  const { run, busy } = useOneAtATime();
  const email = normalizeEmail(address);
  const proceed = () =>
    run(async () => {
      setErrorKey(undefined);
      // The submit key gets here even while the button is disabled, so the address is checked
      // again.
      const refusal = isValidEmail(email) ? await requestNewAddress(email) : "invalidEmail";
      if (refusal) setErrorKey(refusal);
      else onMailed();
    });

  return (
    <>
      <AppTextHeaderBold role="heading">
        {useAppText("userInfoComplement_header")}
      </AppTextHeaderBold>
      <AppTextSecondary>{useAppText("userInfoComplement_description")}</AppTextSecondary>
      <AppTextInput
        label={useAppText("email")}
        value={address}
        onChangeText={setAddress}
        disabled={busy}
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="email"
        inputMode="email"
        textContentType="emailAddress"
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={proceed}
      />
      <CallToActionButton
        text={useAppText("continue")}
        loading={busy}
        disabled={busy || !isValidEmail(email)}
        onPress={proceed}
      />
      <ErrorText messageKey={errorKey} />
    </>
  );
}
