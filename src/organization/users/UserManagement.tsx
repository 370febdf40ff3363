import { useNavigation } from "@react-navigation/native";
import Plus from "lucide-react-native/icons/plus";
import { type ReactNode, useEffect, useEffectEvent, useMemo, useRef } from "react";
import { FlashList } from "@shopify/flash-list";
import { RefreshControl, StyleSheet, View } from "react-native";
import { useAppSelector } from "#/state/storeAccess";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { TextButton } from "#/design/buttons/TextButton";
import { ListCell } from "#/design/lists/ListCell";
import { useReadingOrder } from "#/design/lists/useReadingOrder";
import { PageTitle } from "#/design/page/PageTitle";
import { usePageScroll } from "#/design/page/usePageScroll";
import { TeamPicture } from "#/design/pictures/TeamPicture";
import { LoadFailure } from "#/design/states/LoadFailure";
import { LoadingScreen } from "#/design/states/LoadingScreen";
import { MessageScreen } from "#/design/states/MessageScreen";
import { AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import {
  selectCurrentClinic,
  selectCurrentOrganization,
  selectUserInfo,
} from "#/organization/accountSection";
import { canManageCurrentClinicUsers } from "#/organization/canManageCurrentClinicUsers";
import type { AppNavigation } from "#/routes/params";
import type { ManagedUser } from "#/services/records";
import { useAppText } from "#/texts/appText";
import {
  getManagedUserKey,
  getUserManagementAction,
  getUsersWithAccessToClinic,
  sortManagedUsers,
} from "./managedUsers";
import { UserManagementRow } from "./UserManagementRow";
import { useUserManagementOperations } from "./useUserManagementOperations";
import { useUserManagementUsers } from "./useUserManagementUsers";

const noUsers: ManagedUser[] = [];

/** Lists the clinic's users, and lets managers invite and remove them. */
export function UserManagement() {
  const organization = useAppSelector(selectCurrentOrganization);
  const clinic = useAppSelector(selectCurrentClinic);
  const user = useAppSelector(selectUserInfo);
  const canManage = canManageCurrentClinicUsers(organization, clinic, user);
  const { users, isRefreshing, loadFailed, loadUsers } = useUserManagementUsers(
    organization?.id,
    clinic?.id,
    canManage,
  );
  const { isBusy, openActions, openInvitation } = useUserManagementOperations(clinic, loadUsers);
  useInviteButton(canManage, isBusy, openInvitation);
  const page = usePageScroll();
  const refusal = useAppText("genericError_withTryAgain");

  const visibleUsers = useMemo(
    () =>
      users && organization && clinic
        ? sortManagedUsers(getUsersWithAccessToClinic(users, organization.id, clinic.id))
        : noUsers,
    [users, organization, clinic],
  );

  if (!organization || !clinic || !canManage)
    return <MessageScreen picture={null} message={refusal} />;
  if (!users) return loadFailed ? <LoadFailure onRetry={() => loadUsers()} /> : <LoadingScreen />;

  const isOnlySelf = visibleUsers.length === 1 && visibleUsers[0]?.id === user?.id;
  return (
    <ListFrame>
      <FlashList
        {...page}
        CellRendererComponent={ListCell}
        maintainVisibleContentPosition={{ disabled: true }}
        contentContainerStyle={[page.contentContainerStyle, styles.content]}
        data={isOnlySelf ? noUsers : visibleUsers}
        keyExtractor={(managed) => getManagedUserKey(managed, clinic.id)}
        renderItem={({ item }) => (
          <UserManagementRow
            user={item}
            clinicId={clinic.id}
            action={getUserManagementAction(item, clinic.id, user?.id)}
            onActionPress={openActions}
          />
        )}
        ListHeaderComponent={<Heading clinicName={clinic.username.trim()} />}
        ListEmptyComponent={<NoUsers onInvite={openInvitation} />}
        refreshControl={
          <RefreshControl refreshing={isRefreshing} onRefresh={() => void loadUsers(true)} />
        }
      />
    </ListFrame>
  );
}

/** `useReadingOrder` needs the list to be mounted together with this view. */
function ListFrame({ children }: { children: ReactNode }) {
  const frame = useRef<View>(null);
  useReadingOrder(frame);
  return (
    <View ref={frame} style={styles.frame}>
      {children}
    </View>
  );
}

function useInviteButton(isShown: boolean, isDisabled: boolean, onPress: () => void) {
  const navigation = useNavigation<AppNavigation>();
  const text = useAppText("userManagement_inviteUser");
  const press = useEffectEvent(onPress);
  useEffect(() => {
    const button = () => (
      <TextButton
        text={text}
        accessibilityLabel={text}
        icon={Plus}
        iconSize={16}
        disabled={isDisabled}
        onPress={() => press()}
      />
    );
    navigation.setOptions({ headerRight: isShown ? button : undefined });
  }, [navigation, text, isShown, isDisabled]);
}

function Heading({ clinicName }: { clinicName: string }) {
  return (
    <View style={styles.heading}>
      <PageTitle marginBottom={0}>{useAppText("userManagement_title")}</PageTitle>
      {clinicName ? <AppTextSecondary style={styles.pale}>{clinicName}</AppTextSecondary> : null}
    </View>
  );
}

function NoUsers({ onInvite }: { onInvite: () => void }) {
  const { width, height } = useMediaQueries();
  const side = Math.min(width - 2 * designSystemSizes.layout.gutter, height / 3, 300);
  return (
    <View style={styles.empty}>
      <TeamPicture width={side} height={side} />
      <AppTextSecondary fontSizeMultiplier={1.2} style={[styles.centred, styles.emptyText]}>
        {useAppText("userManagement_emptyDescription")}
      </AppTextSecondary>
      <CallToActionButton
        text={useAppText("userManagement_inviteUser")}
        pressableStyle={styles.wide}
        onPress={onInvite}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  content: { flexGrow: 1 },
  heading: {
    gap: 4,
    paddingBottom: 16,
    borderBottomWidth: 1,
    borderBottomColor: atomColors.N30Platinum,
  },
  pale: { color: atomColors.N70DavysGray },
  centred: { textAlign: "center" },
  empty: { flexGrow: 1, alignItems: "center", justifyContent: "center", gap: 20, paddingTop: 24 },
  emptyText: { maxWidth: 300 },
  wide: { minWidth: 220 },
});
