/*
 * Asks for the address of a new account and decides where to go next. An attempt validates the
 * address, asks whether it is taken, and then looks for a single sign-on of its organization: if
 * one is found the user goes there, otherwise a second Register screen opens for the password. The
 * outcome shows in the info box, which holds either a hint or the error. Typing clears the results
 * of the last attempt.
 */
import { StackActions, useNavigation } from "@react-navigation/native";
import { useRef, useState } from "react";
import type { TextInput } from "react-native";
import { FormPage } from "#/account/FormPage";
import { isValidEmail, normalizeEmail } from "#/services/emailAddress";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { findUsableSso } from "#/account/sso/organizationSso";
import { useKeyboardSynchronizedNavigation } from "#/design/inputs/useKeyboardSynchronizedNavigation";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { foundAppTextMatch, useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { AuthEntryStep } from "./AuthEntryStep";
import { RegisterOrLoginShortcut } from "./RegisterOrLoginShortcut";
import { readJson } from "#/services/answerReaders";

/**
 * Limits the availability check, so that a slow backend does not hold the user up for longer than
 * 5 seconds.
 */
const LONGEST_WAIT_MS = 5000;

/** If the check fails, the registration itself refuses a taken address. */
async function isTaken(email: string): Promise<boolean> {
  const answer = await askBackend(ApiEndpoints.checkIfUsernameIsAvailable(email), readJson, {
    skipAuth: true,
    longestWaitMs: LONGEST_WAIT_MS,
  });
  // Needs a successful answer that is exactly false. A failure, a timeout or any other value
  // counts as not taken.
  return answer.ok && answer.value === false;
}

export function RegisterEmailStep({ givenEmail }: { givenEmail?: string }) {
  const navigation = useNavigation<AppNavigation>();
  const { run, busy } = useOneAtATime();
  const field = useRef<TextInput>(null);
  const [email, setEmail] = useState(givenEmail ?? "");
  // The last address seen in the route, kept to tell a new one from a mere rerender. Without it
  // each keystroke would be overwritten by the given address.
  const [lastGiven, setLastGiven] = useState(givenEmail);
  const [isFocused, setIsFocused] = useState(false);
  // False after an attempt with an invalid address. It switches on the marks of validity, which
  // thus stay away during the first typing.
  const [isAccepted, setIsAccepted] = useState(true);
  const [errorKey, setErrorKey] = useState<AppTextKey>();
  const error = useAppText(errorKey, { useDefaultLanguageFallback: false });
  const hint = useAppText("register_suggestWorkMail");
  const label = useAppText("email");
  const invalid = useAppText("register_invalidEmail");
  const continueText = useAppText("continue");
  const orLabel = useAppText("or");
  const haveAccount = useAppText("loginPrompt_titleText");
  const loginText = useAppText("login");
  useKeyboardSynchronizedNavigation({
    navigation,
    textInputRef: field,
    shouldAutoFocusOnTransition: false,
  });

  if (givenEmail !== lastGiven) {
    setLastGiven(givenEmail);
    // A new address replaces what was typed, but one that is removed or empty leaves the field as
    // it is.
    if (givenEmail) setEmail(givenEmail);
  }

  const address = normalizeEmail(email);
  // Works with the address of the render in which it was started. The field is disabled while it
  // runs, so the text does not move on meanwhile.
  const continueToPassword = async () => {
    setErrorKey(undefined);
    setIsAccepted(isValidEmail(address));
    if (!isValidEmail(address)) return;
    // Comes before the lookup of the organization, so a taken address ends here without a change
    // of screen.
    if (await isTaken(address)) {
      setErrorKey("accountDuplicateError");
      return;
    }
    const config = await findUsableSso(address);
    // The user may have opened another screen meanwhile.
    if (!navigation.isFocused()) return;
    if (config) {
      // A forced single sign-on rules the password out: isForced true gives false here.
      const allowPasswordFallback = !config.isForced;
      navigation.navigate(Routes.OrganizationSsoLogin, { email: address, allowPasswordFallback });
    } else {
      const params = { email: address, step: "password" };
      // Pushes a second screen of the same route. A plain navigate to the current route would
      // merely change its parameters, and going back would then skip the address.
      navigation.dispatch(StackActions.push(Routes.Register, params));
    }
  };
  // The button and the keyboard share this one run, so both fall under the same busy flag.
  const onContinueToPassword = () => run(continueToPassword);

  // Rests on the text found and not on errorKey. While there is no text, the box keeps its neutral
  // colour and the hint.
  const hasError = foundAppTextMatch(error);
  return (
    <FormPage>
      <AuthEntryStep
        inputProps={{
          label,
          value: email,
          textInputRef: field,
          onChangeText: (text) => {
            setEmail(text);
            setErrorKey(undefined);
            setIsAccepted(true);
          },
          // The hint is visible while the field has the focus. An error is visible either way.
          onFocus: () => setIsFocused(true),
          onBlur: () => {
            setIsFocused(false);
            // Tidies the visible text alone, since the address is normalized separately. The
            // updater form trims the latest text and not the one of an older render.
            setEmail((text) => text.trim());
          },
          disabled: busy,
          isValid: isValidEmail(address),
          showValidationIndicators: !isAccepted,
          validationErrorMessage: invalid,
          autoCapitalize: "none",
          autoCorrect: false,
          autoComplete: "email",
          inputMode: "email",
          returnKeyType: "done",
          submitBehavior: "submit",
          onSubmitEditing: onContinueToPassword,
        }}
        infoBox={{
          backgroundColor: hasError ? "R10" : "T10",
          text: hasError ? error : hint,
          hide: !hasError && !isFocused,
        }}
        continueButton={{ onPress: onContinueToPassword, loading: busy, text: continueText }}
        ssoSection={{ orLabel }}
      />
      <RegisterOrLoginShortcut
        descriptionText={haveAccount}
        linkText={loginText}
        targetRoute={Routes.Login}
        email={email}
      />
    </FormPage>
  );
}
