import { useNavigation } from "@react-navigation/native";
import { toLogin } from "#/account/signIn/toLogin";
import { addSnackbarMessage } from "#/state/snackbarSection";
import { useAppDispatch } from "#/state/storeAccess";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import type { AppNavigation } from "#/routes/params";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";
import { PasswordByCodeForm, type PasswordStepProps } from "./PasswordByCodeForm";

/** The new password of somebody who has forgotten the old one. */
export function ResetPasswordView(props: PasswordStepProps) {
  const { email, form } = props;
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const title = useAppText("resetPassword_header");
  const success = useAppText("portal_accountPasswordChanged");
  const login = useAppText("login");
  return (
    <PasswordByCodeForm
      {...props}
      title={title}
      submitText={title}
      disabled={!form.password && !form.confirmation}
      onSet={() => {
        amplitudeLogger.logResetPassword();
        dispatch(addSnackbarMessage({ message: success }));
      }}
      doneButton={<CallToActionButton text={login} onPress={() => toLogin(navigation, email)} />}
    />
  );
}
