/*
 * Reuses `GenericHeaderSetting` and changes only its left side, so title, fade and actions work as
 * in other headers. A `headerLeft` from the screen's own options still wins over the cross.
 */
import { useNavigation, type NavigationProp, type ParamListBase } from "@react-navigation/native";
import { leaveScreen } from "#/routes/leaveScreen";
import { Routes, Tabs } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { CrossButton } from "./CrossButton";
import { GenericHeaderSetting } from "./GenericHeaderSetting";
import type { StackHeaderProps } from "./StackHeaderOptions";

/**
 * Names the tab first and then the screen within it; `CloseButton` passes it to `leaveScreen` as
 * the second argument.
 */
const home = { screen: Tabs.TabHome, params: { screen: Routes.Dashboard } };

/** The header of screens that lie over the tabs: a cross in place of the way back. */
export function GlobalOverlayHeaderSetting({ options, route }: StackHeaderProps) {
  // Returns an element, so that the hooks of `CloseButton` belong to a component of their own.
  const headerLeft = options.headerLeft ?? (() => <CloseButton />);
  return <GenericHeaderSetting route={route} options={{ ...options, headerLeft }} />;
}

function CloseButton() {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  return (
    <CrossButton
      accessibilityLabel={useAppText("accessibility_goBack")}
      onPress={() => leaveScreen(navigation, home)}
    />
  );
}
