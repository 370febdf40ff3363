import { useEffect, useState } from "react";
import type { UserManagementAction } from "#/state/sheets";
import { addSnackbarMessage } from "#/state/snackbarSection";
import { useAppDispatch } from "#/state/storeAccess";
import {
  closeInviteUserBottomSheet,
  closeUserManagementActionsBottomSheet,
  openInviteUserBottomSheet,
  openUserManagementActionsBottomSheet,
} from "#/state/uiSection";
import { showDialog } from "#/platform/dialog";
import type { Clinic, ManagedUser } from "#/services/records";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import {
  cancelUserInvitation,
  inviteAppUserToClinic,
  removeUserFromClinic,
  resendUserInvitation,
} from "./userManagementCalls";

/** What a manager does to the users of the clinic, each followed by a fresh list. */
export function useUserManagementOperations(clinic: Clinic | null, loadUsers: () => Promise<void>) {
  const dispatch = useAppDispatch();
  const [isBusy, setIsBusy] = useState(false);
  const clinicName = clinic?.username.trim() ?? "";

  // The sheets lie above all screens. Without this one, as after a sign-out, they have no business there.
  useEffect(
    () => () => {
      dispatch(closeUserManagementActionsBottomSheet());
      dispatch(closeInviteUserBottomSheet());
    },
    [dispatch],
  );

  const texts = {
    invitationSent: useAppText("userManagement_invitationSent"),
    userRemoved: useAppText("userManagement_userRemoved"),
    failure: useAppText("genericError_withTryAgain"),
    confirmationTitle: useAppText("userManagement_removeConfirmationTitle"),
    confirmation: useAppText("userManagement_removeConfirmation"),
    cancel: useAppText("cancel"),
    remove: useAppText("userManagement_removeUser"),
  };
  const notify = (message: string) => dispatch(addSnackbarMessage({ message }));

  /** Tells how a change ended, and fails when it did. */
  const change = async (send: () => Promise<void>, successMessage: string): Promise<void> => {
    setIsBusy(true);
    try {
      try {
        await send();
      } catch (error) {
        notify(texts.failure);
        throw error;
      }
      notify(successMessage);
      await loadUsers();
    } finally {
      setIsBusy(false);
    }
  };

  const performAction = async (action: UserManagementAction): Promise<void> => {
    if (!clinic) return;
    const send = () =>
      action.type === "cancelInvitation"
        ? cancelUserInvitation(action.invitationId)
        : removeUserFromClinic(clinic.id, action.userId);
    await change(send, texts.userRemoved).catch(() => {});
  };

  const confirmAction = (user: ManagedUser, action: UserManagementAction) =>
    showDialog({
      title: texts.confirmationTitle,
      message: clinicName
        ? fillPlaceholders(texts.confirmation, { email: user.email, clinic_name: clinicName })
        : undefined,
      buttons: [
        { text: texts.cancel, style: "cancel" },
        { text: texts.remove, style: "destructive", onPress: () => void performAction(action) },
      ],
      cancelable: true,
    });

  const openActions = (user: ManagedUser, action: UserManagementAction) =>
    dispatch(
      openUserManagementActionsBottomSheet({
        action,
        user,
        clinicId: clinic?.id,
        onActionPress: () => confirmAction(user, action),
        onResendPress:
          action.type === "cancelInvitation"
            ? () => change(() => resendUserInvitation(action.invitationId), texts.invitationSent)
            : undefined,
      }),
    );

  const invite = async (email: string): Promise<void> => {
    if (!clinic) throw new Error("Cannot invite a user without a current clinic");
    await inviteAppUserToClinic(clinic.id, email);
    await loadUsers();
    notify(texts.invitationSent);
  };
  const openInvitation = () =>
    dispatch(openInviteUserBottomSheet({ clinicName, onInvite: invite }));

  return { isBusy, openActions, openInvitation };
}
