import { StyleSheet, View } from "react-native";
import { atomColors } from "#/design/tokens/atomColors";
import type { ManagedUserStatus } from "./managedUsers";

const colors: Record<ManagedUserStatus, string> = {
  active: atomColors.T60LMRTealLight,
  pending: atomColors.Y50MaizeCrayola,
  expired: atomColors.N60SpanishGray,
};

export function UserManagementStatusIndicator({ status }: { status: ManagedUserStatus }) {
  return <View style={[styles.dot, { backgroundColor: colors[status] }]} />;
}

const styles = StyleSheet.create({ dot: { width: 10, height: 10, borderRadius: 5 } });
