/*
 * Takes a username or email address and sends the user to the screen where they can sign in. An
 * address is first looked up for a usable organization sign-on; if there is one it leads to the
 * SSO screen, otherwise to the password screen. A plain username goes straight to the password.
 * When useForcedSso gives true, only an address with a usable organization gets any further, and
 * until it gives a value the user can't continue.
 */
import { type RouteProp, useNavigation, useRoute } from "@react-navigation/native";
import { useState } from "react";
import { selectSignedOutReasonKey } from "#/account/authSection";
import { FormPage } from "#/account/FormPage";
import { AuthEntryStep } from "#/account/register/AuthEntryStep";
import { RegisterOrLoginShortcut } from "#/account/register/RegisterOrLoginShortcut";
import { isValidEmail, normalizeEmail } from "#/services/emailAddress";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { findUsableSso } from "#/account/sso/organizationSso";
import { useForcedSso } from "#/account/sso/useForcedSso";
import { useAppSelector } from "#/state/storeAccess";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { foundAppTextMatch, useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";

/** Asks who is signing in, and finds out how they do it. */
export function Login() {
  const navigation = useNavigation<AppNavigation>();
  const givenEmail = useRoute<RouteProp<RouteParams, "Login">>().params?.email;
  const reason = useAppSelector(selectSignedOutReasonKey);
  // Has three states: undefined while it isn't known yet, then true or false. Compare with false,
  // not by falsiness, wherever something must stay hidden until it is known.
  const isForced = useForcedSso();
  const { run, busy } = useOneAtATime();
  const [identifier, setIdentifier] = useState(givenEmail ?? "");
  // The email parameter last taken over, kept so that a new one can be told from a mere rerender.
  const [lastGiven, setLastGiven] = useState(givenEmail);
  const [showsValidation, setShowsValidation] = useState(false);
  // Starts with the reason for the last sign-out, if there is one. Typing or continuing clears it.
  const [messageKey, setMessageKey] = useState<AppTextKey | undefined>(reason);
  const message = useAppText(messageKey, { useDefaultLanguageFallback: false });
  const missing = useAppText("login_missingUsername");
  const invalid = useAppText("register_invalidEmail");
  const continueText = useAppText("continue");
  const orLabel = useAppText("or");
  const label = useAppText("usernameOrEmail");
  const noAccount = useAppText("noAccountQuestionText");
  const createAccount = useAppText("createAccount");

  // The screen can stay mounted and get a new email parameter. Setting state during rendering
  // makes React render again before showing the old value, and storing lastGiven first ends the
  // loop. A parameter that has become empty leaves the typed text alone.
  if (givenEmail !== lastGiven) {
    setLastGiven(givenEmail);
    if (givenEmail) setIdentifier(givenEmail);
  }

  const trimmed = identifier.trim();
  const email = normalizeEmail(identifier);
  const isEmail = isValidEmail(email);

  const findWayIn = async () => {
    setShowsValidation(false);
    setMessageKey(undefined);
    // Under forced SSO a username can't lead anywhere, so anything but a valid address is refused
    // here.
    if (!trimmed || (isForced && !isEmail)) {
      setShowsValidation(true);
      return;
    }
    // Only reached when SSO isn't forced. The username has no domain to look up.
    if (!isEmail) {
      navigation.navigate(Routes.PasswordLogin, { email: trimmed });
      return;
    }
    const config = await findUsableSso(email);
    // The user may have opened another screen meanwhile.
    if (!navigation.isFocused()) return;
    if (config) {
      // The password is offered only if neither the device nor the organization insists on SSO.
      // With isForced false and config.isForced true, the result is false.
      const allowPasswordFallback = !isForced && !config.isForced;
      navigation.navigate(Routes.OrganizationSsoLogin, { email, allowPasswordFallback });
    } else if (isForced) setMessageKey("login_organizationSsoDomainNotRegistered");
    else navigation.navigate(Routes.PasswordLogin, { email });
  };
  // Until this is known, a user bound to SSO could be sent to the password screen.
  const isReady = isForced !== undefined;
  // Serves both the button and the keyboard's submit key. The button is disabled while not ready,
  // but the key isn't, hence the check here.
  const proceed = async () => {
    if (isReady) await run(findWayIn);
  };

  return (
    <FormPage
      footer={
        isForced === false && (
          <RegisterOrLoginShortcut
            descriptionText={noAccount}
            linkText={createAccount}
            targetRoute={Routes.Register}
            email={identifier}
          />
        )
      }
    >
      <AuthEntryStep
        inputProps={{
          label,
          value: identifier,
          // Editing removes old errors, so they don't stand beside text they no longer apply to.
          onChangeText: (text) => {
            setIdentifier(text);
            setShowsValidation(false);
            setMessageKey(undefined);
          },
          // Trims on leaving the field and not while typing, where it would swallow a space before
          // the next character.
          onBlur: () => setIdentifier((text) => text.trim()),
          // Else a fast typist's password would end up here.
          readOnly: busy,
          isValid: isForced ? isEmail : trimmed !== "",
          showValidationIndicators: showsValidation,
          validationErrorMessage: isForced && trimmed ? invalid : missing,
          autoCapitalize: "none",
          autoCorrect: false,
          autoComplete: "username",
          inputMode: "email",
          returnKeyType: "done",
          submitBehavior: "submit",
          onSubmitEditing: proceed,
        }}
        infoBox={{
          backgroundColor: "R10",
          text: foundAppTextMatch(message) ? message : undefined,
          hide: !foundAppTextMatch(message),
        }}
        continueButton={{
          onPress: proceed,
          loading: busy,
          disabled: !isReady,
          text: continueText,
          accessibilityLabel: continueText,
        }}
        ssoSection={isForced === false ? { orLabel } : undefined}
      />
    </FormPage>
  );
}
