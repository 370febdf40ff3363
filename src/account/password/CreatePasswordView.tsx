/*
 * Wraps the form that sets a password by code with the texts and the follow-up for a signed-in
 * user. Once the password is set, the user's record is fetched again so that the app knows of it,
 * and a notice confirms it. The follow-up guards against the account changing while it waits.
 */
import { useNavigation } from "@react-navigation/native";
import { OwnAddress } from "#/account/codes/OwnAddress";
import { reloadUserInfo } from "#/account/setup/reloadUserInfo";
import { rememberUser } from "#/organization/rememberUser";
import { useAppDispatch } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { selectUserInfo, setUserInfo } from "#/organization/accountSection";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";
import { showNotice } from "#/texts/eventTexts";
import { PasswordByCodeForm, type PasswordStepProps } from "./PasswordByCodeForm";

/** The first password of a signed-in user. */
export function CreatePasswordView(props: PasswordStepProps) {
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  const goBack = useAppText("accessibility_goBack");

  const onSet = async () => {
    amplitudeLogger.logCreatedPassword();
    // Taken before the wait, to compare afterwards. If someone else is signed in by then, the
    // function stops, or it would mark the wrong account as having a password and show them the
    // notice.
    const isSameUser = rememberUser();
    const isReloaded = await reloadUserInfo();
    if (!isSameUser()) return;
    // Read from the store after the wait; a value captured at render time could be out of date and
    // overwrite newer fields when it is spread below.
    const user = selectUserInfo(getStore().getState());
    // The password is set even if the record couldn't be fetched.
    if (!isReloaded && user) dispatch(setUserInfo({ ...user, hasPassword: true }));
    showNotice("createPassword_success");
  };

  return (
    <PasswordByCodeForm
      {...props}
      title={useAppText("createPassword")}
      submitText={useAppText("continue")}
      onSet={onSet}
      doneButton={<CallToActionButton text={goBack} onPress={() => leaveScreen(navigation)} />}
    >
      <OwnAddress email={props.email} />
    </PasswordByCodeForm>
  );
}
