/*
 * Takes a single password for the given address and creates the account with it. An attempt turns
 * on the check of the feedback box and, if the password passes, awaits useCreateAccount, whose
 * returned key appears in the error box. Editing turns the check off and clears the error, so the
 * next attempt is judged afresh. The input, the button and the keyboard's submit share one busy
 * flag.
 */
import { useNavigation } from "@react-navigation/native";
import { useRef, useState } from "react";
import { type TextInput, View } from "react-native";
import { ErrorBox } from "#/account/ErrorBox";
import { FormPage } from "#/account/FormPage";
import { PasswordFeedbackBox } from "#/account/password/PasswordFeedbackBox";
import { PasswordValidationStatus, validatePassword } from "#/account/password/validatePassword";
import { isValidEmail } from "#/services/emailAddress";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { AppTextInput } from "#/design/inputs/AppTextInput";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useKeyboardSynchronizedNavigation } from "#/design/inputs/useKeyboardSynchronizedNavigation";
import { target } from "#/platform/target";
import type { AppNavigation } from "#/routes/params";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { useCreateAccount } from "./useCreateAccount";

/** Chooses the password of the new account and makes it. */
export function RegisterPasswordStep({ email }: { email: string }) {
  const navigation = useNavigation<AppNavigation>();
  const { isLargeScreen } = useMediaQueries();
  const createAccount = useCreateAccount(email);
  const { run, busy } = useOneAtATime();
  const field = useRef<TextInput>(null);
  const [password, setPassword] = useState("");
  // Turns false with a failed attempt and is not reset by typing. The marks then stay on and
  // follow isValid with each keystroke until an attempt passes.
  const [isAccepted, setIsAccepted] = useState(true);
  const [errorKey, setErrorKey] = useState<AppTextKey>();
  // Follows the focus of the field. A failed check is shown regardless of it while checksPassword
  // is true.
  const [hidesDescription, setHidesDescription] = useState(true);
  // The box validates when this changes from false to true, so it has to fall back to false before
  // another password can be judged.
  const [checksPassword, setChecksPassword] = useState(false);
  const label = useAppText("createPassword");
  const continueText = useAppText("continue");
  useKeyboardSynchronizedNavigation({ navigation, textInputRef: field });

  // Without a second argument no repetition is compared, as this form has one field.
  const isValid = validatePassword(password) === PasswordValidationStatus.Valid;
  const create = async () => {
    setErrorKey(undefined);
    setIsAccepted(isValid);
    setChecksPassword(true);
    if (!isValid) setHidesDescription(false);
    // The address comes from the route and may be empty there, so it is tested again before a
    // request is made.
    if (!isValid || !isValidEmail(email)) return;
    // Undefined means that there is nothing to report. That covers the case in which the user was
    // sent to the organization's login instead.
    const failure = await createAccount(password);
    setErrorKey(failure);
    // The password stays in the field after a failure, so it can be sent again unchanged. The
    // retry in useCreateAccount depends on that.
    if (failure) return;
    setHidesDescription(true);
    setChecksPassword(false);
  };
  const onCreateAccount = () => run(create);

  return (
    <FormPage>
      <AppTextInput
        variant="box"
        label={label}
        value={password}
        textInputRef={field}
        onChangeText={(text) => {
          // Error and check belong to the previous text, so both go as soon as it changes.
          setPassword(text);
          setChecksPassword(false);
          setErrorKey(undefined);
        }}
        onFocus={() => setHidesDescription(false)}
        onBlur={() => setHidesDescription(true)}
        secureTextEntry
        autoCapitalize="none"
        autoComplete="new-password"
        textContentType="newPassword"
        autoFocus={target !== "ios"}
        disabled={busy}
        isValid={isValid}
        showValidationIndicators={!isAccepted}
        returnKeyType="done"
        submitBehavior="submit"
        onSubmitEditing={onCreateAccount}
      />
      <View style={{ marginTop: isLargeScreen ? 20 : 12, marginBottom: isLargeScreen ? 20 : 12 }}>
        <PasswordFeedbackBox
          password={password}
          hidePasswordDescription={hidesDescription}
          checkPassword={checksPassword}
          // A press on the button blurs the field. Without the room the button would then move away under the pointer.
          keepsRoom
        />
        <ErrorBox messageKey={errorKey} />
      </View>
      <CallToActionButton
        text={continueText}
        loading={busy}
        pressableStyle={{ width: "100%" }}
        onPress={onCreateAccount}
      />
    </FormPage>
  );
}
