import { InviteGate } from "#/organization/InviteGate";
import { TabNavigator } from "./tabs/TabNavigator";

/** The tabs, once the invitations that wait for the user are accepted. */
export function GatedTabNavigator() {
  return (
    <InviteGate>
      <TabNavigator />
    </InviteGate>
  );
}
