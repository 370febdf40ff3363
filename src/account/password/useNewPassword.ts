import { useState } from "react";
import { PasswordValidationStatus, validatePassword } from "./validatePassword";

/** State of a form for a new password. */
export function useNewPassword() {
  const [password, setPassword] = useState("");
  const [confirmation, setConfirmation] = useState("");
  const [isChecking, setIsChecking] = useState(false);
  const [hidesDescription, setHidesDescription] = useState(true);
  const [isDone, setIsDone] = useState(false);

  /** An edited password is checked anew with the next attempt. */
  const edit = (set: (text: string) => void) => (text: string) => {
    set(text);
    setIsChecking(false);
  };

  return {
    password,
    confirmation,
    isChecking,
    hidesDescription,
    isDone,
    changePassword: edit(setPassword),
    changeConfirmation: edit(setConfirmation),
    setHidesDescription,
    /** Shows what is wrong with the password, if anything. */
    passesCheck(): boolean {
      setIsChecking(true);
      return validatePassword(password, confirmation) === PasswordValidationStatus.Valid;
    },
    finish() {
      setIsChecking(false);
      setHidesDescription(true);
      setIsDone(true);
    },
  };
}
export type NewPassword = ReturnType<typeof useNewPassword>;
