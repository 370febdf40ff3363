import { InviteGate } from "#/organization/InviteGate";
import { TabNavigator } from "./tabs/TabNavigator";

/** The tabs, once the user's pending invitations are accepted. */
export function GatedTabNavigator() {
  return (
    <InviteGate>
      <TabNavigator />
    </InviteGate>
  );
}
