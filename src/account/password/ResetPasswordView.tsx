/*
 * Fills the shared password form with the texts and follow-ups for a forgotten password. The
 * button stays disabled while both fields are empty, and once the form is done it gives way to one
 * that leads to the login with the address.
 */
import { useNavigation } from "@react-navigation/native";
import { toLogin } from "#/account/signIn/toLogin";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import type { AppNavigation } from "#/routes/params";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";
import { showNotice } from "#/texts/eventTexts";
import { PasswordByCodeForm, type PasswordStepProps } from "./PasswordByCodeForm";

/** The last step of replacing a forgotten password. */
export function ResetPasswordView(props: PasswordStepProps) {
  const { email, form } = props;
  const navigation = useNavigation<AppNavigation>();
  const title = useAppText("resetPassword_header");
  const login = useAppText("login");
  return (
    <PasswordByCodeForm
      {...props}
      title={title}
      submitText={title}
      disabled={!form.password && !form.confirmation}
      onSet={() => {
        // Also runs when the code is refused but an earlier request with the same password had
        // lost its answer, because the password then counts as set.
        amplitudeLogger.logResetPassword();
        showNotice("portal_accountPasswordChanged");
      }}
      doneButton={<CallToActionButton text={login} onPress={() => toLogin(navigation, email)} />}
    />
  );
}
