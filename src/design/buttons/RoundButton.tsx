/*
 * Gives `Button` rounded corners for an icon without text, and a border only in the secondary
 * variation.
 */
import { Button, type ButtonProps } from "./Button";

type RoundButtonProps = Omit<
  ButtonProps,
  "buttonType" | "text" | "textStyle" | "fontSizeMultiplier"
>;

export function RoundButton({ pressableStyle, ...props }: RoundButtonProps) {
  const borderWidth = props.buttonVariation === "secondary" ? 3 : 0;
  return (
    <Button
      {...props}
      buttonType="round"
      pressableStyle={[{ borderRadius: 40, borderWidth }, pressableStyle]}
    />
  );
}
