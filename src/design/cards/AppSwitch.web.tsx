import type { SwitchProps } from "react-native";

type AppSwitchProps = Pick<
  SwitchProps,
  "value" | "onValueChange" | "disabled" | "accessibilityLabel" | "testID"
>;

/**
 * The browser's own check box, which keys and screen readers know; the page's styles draw it.
 * It refuses by itself while disabled: a browser would take the focus away, and settings pause while they are sent.
 */
export function AppSwitch(props: AppSwitchProps) {
  const { value = false, onValueChange, disabled, accessibilityLabel, testID } = props;
  return (
    <input
      type="checkbox"
      role="switch"
      className="lumaro-switch"
      aria-label={accessibilityLabel}
      aria-disabled={disabled || undefined}
      data-testid={testID}
      checked={value}
      onChange={(event) => {
        if (!disabled) void onValueChange?.(event.target.checked);
      }}
    />
  );
}
