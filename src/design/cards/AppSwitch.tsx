import { Switch, type SwitchProps } from "react-native";
import { atomColors } from "#/design/tokens/atomColors";
import { target } from "#/platform/target";

/** Android has its own colours for switches, which people know; Apple's green is close to ours, but not ours. */
const colors = target === "ios" ? { trackColor: { true: atomColors.T70PersianGreen } } : undefined;

export function AppSwitch(props: SwitchProps) {
  return <Switch {...colors} {...props} />;
}
