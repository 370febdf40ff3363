/*
 * Renders two password inputs and a feedback box, all driven by one form object that the caller
 * owns. Typing goes through the form's change functions, which also switch its check off, and the
 * box reads the same form to show the rule or what is wrong. Submitting the first field moves the
 * focus to the second, and submitting the second calls onSubmit.
 */
import { type RefObject, useRef } from "react";
import { StyleSheet, type TextInput, View } from "react-native";
import { AppTextInput } from "#/design/inputs/AppTextInput";
import { useAppText } from "#/texts/appText";
import { PasswordFeedbackBox } from "./PasswordFeedbackBox";
import type { NewPassword } from "./useNewPassword";

interface NewPasswordFieldsProps {
  form: NewPassword;
  busy: boolean;
  onSubmit: () => void;
  /**
   * Lets a caller reach the first input from outside, for example to focus it. The second input
   * has a ref of its own.
   */
  firstField?: RefObject<TextInput | null>;
  /** For forms that begin with these fields. */
  autoFocus?: boolean;
}

/** The new password, its repetition, and the rule for passwords. */
export function NewPasswordFields(props: NewPasswordFieldsProps) {
  const { form, busy, onSubmit, firstField, autoFocus } = props;
  const secondField = useRef<TextInput>(null);
  const newLabel = useAppText("portal_accountNewPassword");
  const repeatLabel = useAppText("portal_accountConfirmNewPassword");
  // Spread into both inputs, so that they lock together: during a request, and for good once the
  // form is done.
  const shared = {
    secureTextEntry: true,
    autoCapitalize: "none",
    autoCorrect: false,
    autoComplete: "new-password",
    submitBehavior: "submit",
    disabled: busy || form.isDone,
    // Focusing either field reveals the rule. There is no blur handler, so it stays visible until
    // form.finish hides it again.
    onFocus: () => form.setHidesDescription(false),
  } as const;
  return (
    <View style={styles.fields}>
      <AppTextInput
        {...shared}
        label={newLabel}
        toggleSecureTextEntryAccessibilityLabel={newLabel}
        value={form.password}
        onChangeText={form.changePassword}
        textInputRef={firstField}
        autoFocus={autoFocus}
        returnKeyType="next"
        onSubmitEditing={() => secondField.current?.focus()}
      />
      <AppTextInput
        {...shared}
        label={repeatLabel}
        toggleSecureTextEntryAccessibilityLabel={repeatLabel}
        value={form.confirmation}
        onChangeText={form.changeConfirmation}
        textInputRef={secondField}
        returnKeyType="done"
        onSubmitEditing={onSubmit}
      />
      <View style={styles.note}>
        <PasswordFeedbackBox
          password={form.password}
          confirmPassword={form.confirmation}
          checkPassword={form.isChecking}
          hidePasswordDescription={form.hidesDescription}
        />
      </View>
    </View>
  );
}

/**
 * Around a box without height the spacing cancels out: the gap of 20 above it plus two margins of
 * -10 makes 0.
 */
const styles = StyleSheet.create({
  fields: { gap: 20 },
  // A hidden box leaves no gap of its own.
  note: { marginVertical: -10 },
});
