import { useNavigation } from "@react-navigation/native";
import { useEffect, useEffectEvent } from "react";
import type { AppNavigation } from "#/routes/params";

interface TabPressEvent {
  preventDefault: () => void;
}
type TabPressSource = {
  addListener?: (name: "tabPress", handler: (event: TabPressEvent) => void) => () => void;
};

/** Takes over a press on the tab that this screen stands in, while the screen is in front. */
export function useTabPress(onPress: () => void, enabled = true): void {
  const navigation = useNavigation<AppNavigation>();
  const handle = useEffectEvent((event: TabPressEvent) => {
    if (!navigation.isFocused()) return;
    event.preventDefault();
    onPress();
  });
  useEffect(() => {
    const tabs = navigation.getParent() as TabPressSource | undefined;
    return enabled ? tabs?.addListener?.("tabPress", (event) => handle(event)) : undefined;
  }, [navigation, enabled]);
}
