import { useState } from "react";
import { PasswordValidationStatus, validatePassword } from "./validatePassword";

/** What the user types for a new password, and how far it has got. */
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
    /** Has the feedback box say what is wrong, if anything is. */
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
