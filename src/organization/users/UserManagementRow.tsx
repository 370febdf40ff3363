import EllipsisVertical from "lucide-react-native/icons/ellipsis-vertical";
import { Pressable, StyleSheet, View } from "react-native";
import type { UserManagementAction } from "#/state/sheets";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import type { Id, ManagedUser } from "#/services/records";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import { getManagedUserName } from "./managedUsers";
import { useUserManagementUserDetails } from "./useUserManagementUserDetails";
import { UserManagementStatusIndicator } from "./UserManagementStatusIndicator";

/** From this text size on there is no room for the role beside the name. */
const LARGE_TEXT = 1.4;
/** Room for "Administrator" at the usual text size. */
const ROLE_WIDTH = 88;

interface UserManagementRowProps {
  user: ManagedUser;
  clinicId: Id;
  action?: UserManagementAction;
  onActionPress: (user: ManagedUser, action: UserManagementAction) => void;
}

export function UserManagementRow({
  user,
  clinicId,
  action,
  onActionPress,
}: UserManagementRowProps) {
  const { roleLabel, status, statusLabel } = useUserManagementUserDetails(user, clinicId);
  const moreActions = useAppText("userManagement_moreActions");
  const { textScaleMultiplier } = useScaledFontSize();
  const isStacked = textScaleMultiplier >= LARGE_TEXT;
  const name = getManagedUserName(user);
  const role = (
    <AppTextBoldSecondary
      fontSizeMultiplier={0.8}
      numberOfLines={1}
      adjustsFontSizeToFit={!isStacked}
      style={isStacked ? undefined : styles.role}
    >
      {roleLabel}
    </AppTextBoldSecondary>
  );
  return (
    <View style={styles.row} role="listitem">
      <View style={styles.identity}>
        <View role="img" aria-label={statusLabel} accessible>
          <UserManagementStatusIndicator status={status} />
        </View>
        <View style={styles.texts}>
          {name ? (
            <>
              <AppTextBoldSecondary numberOfLines={1}>{name}</AppTextBoldSecondary>
              <AppTextSecondary fontSizeMultiplier={0.8} numberOfLines={1} style={styles.pale}>
                {user.email}
              </AppTextSecondary>
            </>
          ) : (
            <AppTextSecondary numberOfLines={1}>{user.email}</AppTextSecondary>
          )}
          {isStacked && role}
        </View>
      </View>
      {!isStacked && (
        <View style={[styles.roleColumn, { minWidth: ROLE_WIDTH * textScaleMultiplier }]}>
          {role}
        </View>
      )}
      <View style={styles.action}>
        {action && (
          <Pressable
            role="button"
            aria-label={fillPlaceholders(moreActions, { email: user.email })}
            hitSlop={8}
            onPress={() => onActionPress(user, action)}
            style={({ pressed }) => [styles.button, pressed && styles.pressed]}
          >
            <EllipsisVertical width={20} height={20} color={atomColors.N80Jet} />
          </Pressable>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 72,
    flexDirection: "row",
    alignItems: "center",
    gap: 8,
    paddingVertical: 12,
    borderBottomWidth: 1,
    borderBottomColor: atomColors.N30Platinum,
  },
  identity: { flex: 3, flexDirection: "row", alignItems: "center", gap: 12 },
  texts: { flex: 1, gap: 2 },
  pale: { color: atomColors.N70DavysGray },
  roleColumn: { flex: 1 },
  role: { textAlign: "center" },
  action: { width: 48, alignItems: "flex-end" },
  button: {
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: "center",
    justifyContent: "center",
    backgroundColor: atomColors.N20Cultured,
  },
  pressed: { backgroundColor: atomColors.N40LightGray },
});
