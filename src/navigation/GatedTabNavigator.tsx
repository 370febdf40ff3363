import { InviteGate } from "#/organization/InviteGate";
import { TabNavigator } from "./tabs/TabNavigator";

/** The tabs, once nothing stands between the user and them. */
export function GatedTabNavigator() {
  return (
    <InviteGate>
      <TabNavigator />
    </InviteGate>
  );
}
