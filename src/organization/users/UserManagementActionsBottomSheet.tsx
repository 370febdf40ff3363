import { useSheetCallbacks } from "#/state/sheetCallbacks";
import CircleMinus from "lucide-react-native/icons/circle-minus";
import { type ReactNode, useRef } from "react";
import { StyleSheet, View } from "react-native";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import {
  closeUserManagementActionsBottomSheet,
  selectUserManagementActionsBottomSheet,
} from "#/state/uiSection";
import { TextButton } from "#/design/buttons/TextButton";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { MaybeBottomSheetMaybeModal } from "#/design/sheets/MaybeBottomSheetMaybeModal";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { designSystemSizes } from "#/design/tokens/sizes";
import type { Id, ManagedUser } from "#/services/records";
import { useAppText } from "#/texts/appText";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { getManagedUserName } from "./managedUsers";
import { useUserManagementUserDetails } from "./useUserManagementUserDetails";
import { UserManagementStatusIndicator } from "./UserManagementStatusIndicator";

/** One user of the clinic, with the actions for them. */
export function UserManagementActionsBottomSheet() {
  const dispatch = useAppDispatch();
  const { action, clinicId, user } = useAppSelector(selectUserManagementActionsBottomSheet);
  const { onActionPress, onResendPress } = useSheetCallbacks("userManagementActionsBottomSheet");
  if (!action || clinicId === undefined || !user || !onActionPress) return null;
  return (
    <UserManagementActionsBottomSheetContent
      clinicId={clinicId}
      user={user}
      onActionPress={onActionPress}
      onResendPress={onResendPress}
      onClose={() => dispatch(closeUserManagementActionsBottomSheet())}
    />
  );
}

interface ContentProps {
  clinicId: Id;
  user: ManagedUser;
  onActionPress: () => void;
  onResendPress?: () => void | Promise<void>;
  onClose: () => void;
}

function UserManagementActionsBottomSheetContent({
  clinicId,
  user,
  onActionPress,
  onResendPress,
  onClose,
}: ContentProps) {
  const sheet = useRef<SheetHandle>(null);
  const { isLargeScreen } = useMediaQueries();
  const { roleLabel, status, statusLabel } = useUserManagementUserDetails(user, clinicId);
  const resendText = useAppText("userManagement_resend");
  const { run, busy: isResending } = useOneAtATime();
  const name = getManagedUserName(user);

  const resend = () =>
    run(async () => {
      const sending = Promise.resolve(onResendPress?.());
      // The screen below reports a failure. The sheet stays open for another try.
      await sending.then(
        () => sheet.current?.close(),
        () => {},
      );
    });

  return (
    <MaybeBottomSheetMaybeModal bottomSheetOrModalRef={sheet} onClose={onClose} snapPoints={[]}>
      <BottomSheetOrModalTitleRow title="" onCancelPress={() => sheet.current?.close()} />
      <View style={styles.content}>
        <View style={styles.section}>
          <AppTextSecondary
            role="heading"
            fontSizeMultiplier={1.2}
            numberOfLines={2}
            style={styles.name}
          >
            {name || user.email}
          </AppTextSecondary>
          {name ? (
            <AppTextSecondary numberOfLines={2} style={styles.pale}>
              {user.email}
            </AppTextSecondary>
          ) : null}
        </View>
        <Section title={useAppText("userManagement_role")}>
          <AppTextSecondary>{roleLabel}</AppTextSecondary>
        </Section>
        <Section title={useAppText("userManagement_status")}>
          <View style={styles.status}>
            <UserManagementStatusIndicator status={status} />
            <AppTextSecondary style={styles.statusText}>{statusLabel}</AppTextSecondary>
          </View>
          {onResendPress && (
            <View style={styles.resend}>
              <TextButton
                text={resendText}
                accessibilityLabel={resendText}
                fontSizeMultiplier={0.9}
                textStyle={styles.resendText}
                loading={isResending}
                onPress={resend}
              />
            </View>
          )}
        </Section>
        <View style={styles.divider} />
        <TextButton
          text={useAppText("userManagement_removeUser")}
          colorProfile="destructive"
          icon={CircleMinus}
          iconSize={isLargeScreen ? 26 : 20}
          onPress={() => {
            // Closed first, since the confirmation would otherwise appear under this sheet.
            onClose();
            onActionPress();
          }}
        />
      </View>
    </MaybeBottomSheetMaybeModal>
  );
}

function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.section}>
      <AppTextBoldSecondary>{title}</AppTextBoldSecondary>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: designSystemSizes.layout.insetGutter, paddingBottom: 24, gap: 20 },
  section: { gap: 4 },
  name: { fontWeight: atomTypography.weight.medium500 },
  pale: { color: atomColors.N70DavysGray },
  status: { flexDirection: "row", alignItems: "center", gap: 8 },
  statusText: { flexShrink: 1 },
  resend: { alignItems: "flex-start" },
  resendText: { textAlign: "auto" },
  divider: {
    width: "70%",
    height: 1,
    alignSelf: "center",
    backgroundColor: atomColors.N40LightGray,
  },
});
