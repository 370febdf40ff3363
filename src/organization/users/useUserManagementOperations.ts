import { useEffect, useState } from "react";
import type { UserManagementAction } from "#/state/sheets";
import { useAppDispatch } from "#/state/storeAccess";
import {
  closeInviteUserBottomSheet,
  closeUserManagementActionsBottomSheet,
  openInviteUserBottomSheet,
  openUserManagementActionsBottomSheet,
} from "#/state/uiSection";
import type { Answer } from "#/services/askBackend";
import type { Clinic, ManagedUser } from "#/services/records";
import type { AppTextKey } from "#/texts/AppTextKey";
import { askFirst, showNotice } from "#/texts/eventTexts";
import { rememberUser } from "../rememberUser";
import {
  cancelUserInvitation,
  fetchOrganizationUsers,
  inviteAppUserToClinic,
  removeUserFromClinic,
  resendUserInvitation,
} from "./userManagementCalls";

/** The actions that managers have for the clinic's users. Each reloads the list. */
export function useUserManagementOperations(clinic: Clinic | null, loadUsers: () => Promise<void>) {
  const dispatch = useAppDispatch();
  const [isBusy, setIsBusy] = useState(false);
  const clinicName = clinic?.username.trim() ?? "";

  // The sheets are rendered above all screens, so they don't close with this one.
  useEffect(
    () => () => {
      dispatch(closeUserManagementActionsBottomSheet());
      dispatch(closeInviteUserBottomSheet());
    },
    [dispatch],
  );

  /** Whether a change was made. If the response got lost, the refetched list tells. */
  const wasMade = async (
    answer: Answer<void>,
    isMade?: (users: ManagedUser[]) => boolean,
  ): Promise<boolean> => {
    if (answer.ok || answer.why !== "unreachable" || !isMade) return answer.ok;
    const list = clinic && (await fetchOrganizationUsers(clinic.organizationId));
    return !!list?.ok && isMade(list.value);
  };

  /** Sends a change and shows a notice with its outcome. Rejects if it failed. */
  const change = async (
    send: () => Promise<Answer<void>>,
    successKey: AppTextKey,
    isMade?: (users: ManagedUser[]) => boolean,
  ): Promise<void> => {
    setIsBusy(true);
    const isSameUser = rememberUser();
    const isDone = await wasMade(await send(), isMade);
    if (!isSameUser()) return;
    showNotice(isDone ? successKey : "genericError_withTryAgain");
    if (isDone) await loadUsers();
    setIsBusy(false);
    if (!isDone) throw new Error("The change was not made");
  };

  const performAction = async (action: UserManagementAction): Promise<void> => {
    if (!clinic) return;
    const isGone = (users: ManagedUser[]) =>
      !users.some(({ id, clinicConnections = [] }) =>
        clinicConnections.some(({ clinicId, invitationId }) =>
          action.type === "cancelInvitation"
            ? invitationId === action.invitationId
            : clinicId === clinic.id && id === action.userId,
        ),
      );
    const send = () =>
      action.type === "cancelInvitation"
        ? cancelUserInvitation(action.invitationId)
        : removeUserFromClinic(clinic.id, action.userId);
    await change(send, "userManagement_userRemoved", isGone).catch(() => {});
  };

  const confirmAction = async (user: ManagedUser, action: UserManagementAction) => {
    const isMeant = await askFirst({
      title: "userManagement_removeConfirmationTitle",
      message: clinicName ? "userManagement_removeConfirmation" : undefined,
      values: { email: user.email, clinic_name: clinicName },
      confirm: "userManagement_removeUser",
      isDestructive: true,
    });
    if (isMeant) await performAction(action);
  };

  const openActions = (user: ManagedUser, action: UserManagementAction) =>
    dispatch(
      openUserManagementActionsBottomSheet({
        action,
        user,
        clinicId: clinic?.id,
        onActionPress: () => void confirmAction(user, action),
        onResendPress:
          action.type === "cancelInvitation"
            ? () =>
                change(
                  () => resendUserInvitation(action.invitationId),
                  "userManagement_invitationSent",
                )
            : undefined,
      }),
    );

  const invite = async (email: string): Promise<void> => {
    if (!clinic) throw new Error("Cannot invite a user without a current clinic");
    const isSameUser = rememberUser();
    const answer = await inviteAppUserToClinic(clinic.id, email);
    const isInvited = (users: ManagedUser[]) =>
      users.some(
        (user) =>
          user.email.toLowerCase() === email.toLowerCase() &&
          user.clinicConnections?.some(({ clinicId }) => clinicId === clinic.id),
      );
    if (!(await wasMade(answer, isInvited))) throw new Error("The user was not invited");
    if (!isSameUser()) return;
    await loadUsers();
    showNotice("userManagement_invitationSent");
  };
  const openInvitation = () =>
    dispatch(openInviteUserBottomSheet({ clinicName, onInvite: invite }));

  return { isBusy, openActions, openInvitation };
}
