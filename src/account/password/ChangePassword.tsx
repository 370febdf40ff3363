/*
 * Asks for the present password and a new one, sends both to the backend and shows the outcome.
 * Every answer is reduced to one of four words, which decide between an error at the field, a
 * general error and the finished state. The new password and its checks live in a shared form
 * object, while this screen holds the present password. A change whose answer got lost is
 * remembered, because the password may have changed all the same.
 */
import { useNavigation } from "@react-navigation/native";
import { useRef, useState } from "react";
import type { TextInput } from "react-native";
import { ErrorText } from "#/design/page/ErrorText";
import { usePersonalUser } from "#/account/usePersonalUser";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { AppTextInput } from "#/design/inputs/AppTextInput";
import { Page } from "#/design/page/Page";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { readNothing } from "#/services/answerReaders";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";
import { showNotice } from "#/texts/eventTexts";
import type { AppTextKey } from "#/texts/AppTextKey";
import { NewPasswordFields } from "./NewPasswordFields";
import { useNewPassword } from "./useNewPassword";

/**
 * Separates "lost" from "failed": after "lost" nobody knows whether the backend made the change,
 * and the caller has to allow for both.
 */
async function sendChange(currentPassword: string, newPassword: string) {
  const answer = await askBackend(ApiEndpoints.changeUserPassword(), readNothing, {
    method: Methods.POST,
    data: { currentPassword, newPassword },
    // A wrong password sent twice can lock an account.
    renewsTokenFirst: true,
  });
  if (answer.ok) return "changed";
  if (answer.why === "unreachable") return "lost";
  // As the token is renewed beforehand, a 401 here is read as a wrong present password and not as
  // an expired session.
  return answer.status === 401 ? "wrongCurrent" : "failed";
}

/** Changes the password, given the present one. Not offered to shared clinic accounts. */
export function ChangePassword() {
  // The form is a component of its own, so its hooks and state exist only while there is a
  // personal user.
  return usePersonalUser() && <ChangeForm />;
}

function ChangeForm() {
  const navigation = useNavigation<AppNavigation>();
  const form = useNewPassword();
  const newField = useRef<TextInput>(null);
  // The new password of a change that got no answer. A ref will do, as nothing on the screen
  // depends on it.
  const lostPassword = useRef<string>(undefined);
  const { run, busy } = useOneAtATime();
  const [current, setCurrent] = useState("");
  const [isWrong, setIsWrong] = useState(false);
  const [errorKey, setErrorKey] = useState<AppTextKey>();
  const title = useAppText("portal_accountChangePassword");
  const currentLabel = useAppText("portal_accountCurrentPassword");
  const wrong = useAppText("password_incorrectError");
  const goBack = useAppText("accessibility_goBack");

  const isIncomplete = !current || !form.password || !form.confirmation;
  const change = async () => {
    // Checked here as well as on the button, because submitting from the keyboard doesn't pass
    // through the button's disabled state.
    if (isIncomplete || form.isDone) return;
    setErrorKey(undefined);
    // The new password is checked before anything is sent, so a typing mistake there costs no
    // attempt with the present password.
    if (!form.passesCheck()) return;
    setIsWrong(false);
    // Say the change from "old" to "A" got no answer but went through. The user tries again with
    // "old", which is now refused, so the second request gives "A" as the present password and can
    // succeed. Without it, the user would be told that "old" is wrong with no hint as to why.
    let outcome = await sendChange(current, form.password);
    // If the answer to an earlier change was lost, the password sent with it may already be the current one.
    if (outcome === "wrongCurrent" && lostPassword.current)
      outcome = await sendChange(lostPassword.current, form.password);
    // Looks at the final outcome, so a second request that gets lost is remembered as well.
    if (outcome === "lost") lostPassword.current = form.password;
    if (outcome === "wrongCurrent") {
      setIsWrong(true);
      form.setHidesDescription(true);
    } else if (outcome !== "changed") {
      // Reached by "lost" and "failed" alike; the form stays open for another try.
      setErrorKey("clinicUnknownError");
    } else {
      amplitudeLogger.logChangedPassword();
      form.finish();
      showNotice("portal_accountPasswordChanged");
    }
  };
  // The keyboard and the button both go through this one function, and so through the same guard
  // and busy flag.
  const submit = () => run(change);

  return (
    <Page isForm title={title}>
      <AppTextInput
        label={currentLabel}
        toggleSecureTextEntryAccessibilityLabel={currentLabel}
        value={current}
        onChangeText={(text) => {
          // Editing takes back the error at once, since it was about the earlier text.
          setCurrent(text);
          setIsWrong(false);
        }}
        isValid={!isWrong}
        showValidationIndicators={isWrong}
        validationErrorMessage={wrong}
        secureTextEntry
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="current-password"
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={() => newField.current?.focus()}
        disabled={busy || form.isDone}
      />
      <NewPasswordFields form={form} busy={busy} onSubmit={submit} firstField={newField} />
      {form.isDone ? (
        <CallToActionButton text={goBack} onPress={() => leaveScreen(navigation)} />
      ) : (
        <CallToActionButton text={title} loading={busy} disabled={isIncomplete} onPress={submit} />
      )}
      <ErrorText messageKey={errorKey} />
    </Page>
  );
}
