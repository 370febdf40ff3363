/*
 * Signs in with a password for the identifier given in the route, unless the device forces single
 * sign-on. In that case no form appears and the user is passed on to their organization, or back
 * to the login if none is found. The form sends the credentials through openSession and turns the
 * outcome into an alert, a message or a move to the organization's screen. That last step covers
 * accounts for which only the backend knows that a password isn't enough.
 */
import { type RouteProp, StackActions, useNavigation, useRoute } from "@react-navigation/native";
import { useEffect, useRef, useState } from "react";
import { Pressable, StyleSheet, type TextInput, View } from "react-native";
import { ErrorBox } from "#/account/ErrorBox";
import { FormPage } from "#/account/FormPage";
import { isValidEmail, normalizeEmail } from "#/services/emailAddress";
import { openSession } from "#/account/session/openSession";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { findUsableSso } from "#/account/sso/organizationSso";
import { useForcedSso } from "#/account/sso/useForcedSso";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { AppTextInput } from "#/design/inputs/AppTextInput";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { useKeyboardSynchronizedNavigation } from "#/design/inputs/useKeyboardSynchronizedNavigation";
import { target } from "#/platform/target";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { alertGeneral } from "#/texts/generalAlert";
import { toLogin } from "./toLogin";
import { useLeaveSignal } from "./useLeaveSignal";

/** The second step for those who have a password. */
export function PasswordLogin() {
  // Checked here as well as on the login screen, so that this route doesn't show a password form
  // under forced SSO, however it was reached.
  const isForced = useForcedSso();
  const identifier =
    useRoute<RouteProp<RouteParams, "PasswordLogin">>().params?.email?.trim() ?? "";
  // Draws nothing until the rule is known. Otherwise the form could flash up before the user is
  // sent on.
  if (isForced === undefined) return null;
  return isForced ? <SendOn identifier={identifier} /> : <PasswordForm identifier={identifier} />;
}

/** Leads on to single sign-on, where the device's management forbids passwords. */
function SendOn({ identifier }: { identifier: string }) {
  const navigation = useNavigation<AppNavigation>();
  useEffect(() => {
    // Set to false on unmounting or when the identifier changes, so a late lookup can't navigate
    // from a screen the user has left.
    let isHere = true;
    const email = normalizeEmail(identifier);
    // Something that isn't an address skips the lookup but takes the same path as an address
    // without an organization.
    void (isValidEmail(email) ? findUsableSso(email) : Promise.resolve(undefined)).then(
      (config) => {
        if (!isHere) return;
        // Hands the identifier back, so the user needn't type it again.
        if (!config) return toLogin(navigation, identifier);
        const params = { email, allowPasswordFallback: false };
        // Replaces this empty screen instead of adding to the stack. Otherwise going back would
        // land here and send the user forward again.
        navigation.dispatch(StackActions.replace(Routes.OrganizationSsoLogin, params));
      },
    );
    return () => {
      isHere = false;
    };
  }, [identifier, navigation]);
  return null;
}

/**
 * The identifier is shown but can't be edited. To change it, the user goes back to the login.
 */
function PasswordForm({ identifier }: { identifier: string }) {
  const navigation = useNavigation<AppNavigation>();
  const leaveSignal = useLeaveSignal();
  const { isLowScreen } = useMediaQueries();
  const { run, busy } = useOneAtATime();
  const field = useRef<TextInput>(null);
  const [password, setPassword] = useState("");
  const [showsValidation, setShowsValidation] = useState(false);
  const [messageKey, setMessageKey] = useState<AppTextKey>();
  const identifierLabel = useAppText("usernameOrEmail");
  const passwordLabel = useAppText("password");
  const missing = useAppText("login_missingPassword");
  const forgotten = useAppText("login_forgotPassword");
  const loginText = useAppText("login");
  useKeyboardSynchronizedNavigation({ navigation, textInputRef: field });

  const email = normalizeEmail(identifier);
  // Decides how the identifier is sent and whether an organization can be looked up for it.
  const isEmail = isValidEmail(email);

  // Called when the backend answers that the account needs SSO. A username has no domain to find
  // the organization by, so it leads back to the login.
  const goToOrganization = async () => {
    if (!isEmail) return toLogin(navigation, identifier);
    const config = await findUsableSso(email);
    // The user may have left during the lookup, and navigating now would pull them away from where
    // they are.
    if (!navigation.isFocused()) return;
    // The backend insists on SSO but no usable organization was found, so all that can be done is
    // to say so.
    if (!config) setMessageKey("organizationSsoRequired");
    else
      navigation.navigate(Routes.OrganizationSsoLogin, {
        email,
        allowPasswordFallback: !config.isForced,
      });
  };

  // Started only through submit, so the button and the keyboard's submit key can't open two
  // sessions at once.
  const signIn = async () => {
    setMessageKey(undefined);
    // An empty password is reported at the field and never sent. It isn't trimmed, so a password
    // of spaces only is sent as typed.
    setShowsValidation(password === "");
    if (password === "") return;
    // An address goes out in its normalized form, a username such as "nurse7" as it was given.
    const data = { username: isEmail ? email : identifier, password };
    // leaveSignal is called for each attempt, which gives openSession the signal that belongs to
    // this one.
    const outcome = await openSession(
      { address: ApiEndpoints.login(), data, source: "loginDetailsOrEmail" },
      { signal: leaveSignal() },
    );
    // Both the alert and the move to the organization are awaited, so the button stays busy until
    // they are done.
    if (outcome.why === "unreachable") await alertGeneral();
    else if (outcome.errorMessageKey === "organizationSsoRequired") await goToOrganization();
    else setMessageKey(outcome.errorMessageKey);
  };
  const submit = () => run(signIn);

  // On a low screen the link and the button share a row, which leaves no room for the error
  // between them. It then moves below the row, and just one of the two boxes is ever drawn.
  return (
    <FormPage>
      <View style={styles.form}>
        <AppTextInput
          variant="box"
          label={identifierLabel}
          value={identifier}
          autoComplete="username"
          disabled
        />
        <AppTextInput
          variant="box"
          label={passwordLabel}
          value={password}
          onChangeText={(text) => {
            // Typing hides the hint about a missing password, but a message from the backend stays
            // until the next attempt.
            setPassword(text);
            setShowsValidation(false);
          }}
          textInputRef={field}
          secureTextEntry
          autoCapitalize="none"
          autoComplete="current-password"
          autoFocus={target !== "ios"}
          isValid={password !== ""}
          showValidationIndicators={showsValidation}
          validationErrorMessage={missing}
          returnKeyType="done"
          submitBehavior="submit"
          onSubmitEditing={submit}
        />
        <View style={isLowScreen ? styles.sideBySide : styles.form}>
          <Pressable
            role="link"
            aria-label={forgotten}
            style={styles.link}
            onPress={() => navigation.navigate(Routes.ResetPassword, { email: identifier })}
          >
            <AppTextBoldSecondary>{forgotten}</AppTextBoldSecondary>
          </Pressable>
          {!isLowScreen && <ErrorBox messageKey={messageKey} />}
          <CallToActionButton
            text={loginText}
            loading={busy}
            pressableStyle={isLowScreen ? styles.besideLink : styles.button}
            onPress={submit}
          />
        </View>
        {isLowScreen && <ErrorBox messageKey={messageKey} />}
      </View>
    </FormPage>
  );
}

/**
 * The button takes the full width in the column, but only the space left by the link when they
 * share a row.
 */
const styles = StyleSheet.create({
  form: { gap: 16 },
  sideBySide: { flexDirection: "row", alignItems: "center", gap: 16 },
  // Its press area reaches into the gaps around it.
  link: {
    minHeight: MIN_PRESSABLE_SIZE,
    marginVertical: -8,
    justifyContent: "center",
    alignSelf: "flex-start",
  },
  button: { width: "100%" },
  besideLink: { flex: 1 },
});
