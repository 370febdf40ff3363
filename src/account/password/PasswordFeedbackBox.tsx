/*
 * Shows one box that is either the neutral rule or, after a failed check, a red message. The
 * parent decides when to check by raising checkPassword, and the box validates the password it
 * holds at that moment and remembers the outcome. Later typing therefore does not change the
 * message until the parent lowers the flag and raises it again.
 */
import { useState } from "react";
import { InfoBox, type InfoBoxProps } from "#/design/cards/InfoBox";
import { FormAnswer } from "#/design/page/FormScrollView";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { PasswordValidationStatus, validatePassword } from "./validatePassword";

interface PasswordFeedbackBoxProps extends Pick<
  InfoBoxProps,
  "containerStyling" | "onLayout" | "keepsRoom"
> {
  password: string;
  /**
   * Left out, no repetition is compared. An empty string does count as a repetition and fails to
   * match.
   */
  confirmPassword?: string;
  /** Checks the typed password each time it becomes true. */
  checkPassword: boolean;
  hidePasswordDescription: boolean;
}

/**
 * The text for Valid doubles as the neutral rule shown before the first check. After a passed
 * check the box is hidden, so the text is not seen as an answer.
 */
const messages: Record<PasswordValidationStatus, AppTextKey> = {
  [PasswordValidationStatus.Valid]: "password_complexityDescription",
  [PasswordValidationStatus.InvalidLength]: "password_lengthError",
  [PasswordValidationStatus.InvalidComplexity]: "password_complexityError",
  [PasswordValidationStatus.PasswordsDoNotMatch]: "portal_recoveryErrorPasswordMatch",
};

/** Tells the rule for passwords or, after a check, what is wrong with this one. */
export function PasswordFeedbackBox(props: PasswordFeedbackBoxProps) {
  const { password, confirmPassword, checkPassword, hidePasswordDescription } = props;
  // Starts as false, so a box that mounts while checkPassword is already true validates in its
  // first render. That happens when the user returns to the password step after a refused code.
  const [wasChecking, setWasChecking] = useState(false);
  const [outcome, setOutcome] = useState<PasswordValidationStatus>();

  // State is set while rendering, so React renders again before showing an outdated message. The
  // comparison with wasChecking keeps this from looping.
  if (checkPassword !== wasChecking) {
    setWasChecking(checkPassword);
    if (checkPassword) setOutcome(validatePassword(password, confirmPassword));
  }

  // An outcome outlives its check. After a pass the box stays hidden through further edits until a
  // later check fails.
  const hasPassed = outcome === PasswordValidationStatus.Valid;
  const isHint = outcome === undefined || hasPassed;
  return (
    <FormAnswer isHint={isHint}>
      <InfoBox
        backgroundColor={isHint ? "T10" : "R10"}
        text={useAppText(messages[outcome ?? PasswordValidationStatus.Valid])}
        hide={hasPassed || (hidePasswordDescription && !checkPassword)}
        keepsRoom={props.keepsRoom}
        containerStyling={props.containerStyling}
        onLayout={props.onLayout}
      />
    </FormAnswer>
  );
}
