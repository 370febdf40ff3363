/*
 * Sends the deletion request and, once the account is known to be gone, clears the session and
 * tells the user. Refs hold what must outlast a render: whether a request was sent and whether an
 * answer was lost. The second matters on a retry, when an ended session can mean that the earlier
 * request worked.
 */
import { type RefObject, useRef, useState } from "react";
import { selectSignedOutReasonKey, useSignOut } from "#/account/authSection";
import { getFailureTextKey } from "#/texts/failureTexts";
import { rememberUser } from "#/organization/rememberUser";
import { accountDeleted } from "#/state/signOut";
import { getStore } from "#/state/storeHandle";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { readNothing } from "#/services/answerReaders";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import type { AppTextKey } from "#/texts/AppTextKey";
import { showNotice } from "#/texts/eventTexts";

/**
 * Gives undefined on success, otherwise the key of the error text. A lost answer is also noted in
 * the ref, since the backend may have carried out the request.
 */
async function sendDeletion(
  code: string,
  isAnswerLost: RefObject<boolean>,
): Promise<AppTextKey | undefined> {
  const answer = await askBackend(ApiEndpoints.deleteAccount(), readNothing, {
    method: Methods.DELETE,
    data: code,
  });
  if (answer.ok) return undefined;
  if (answer.why === "unreachable") isAnswerLost.current = true;
  return getFailureTextKey(answer, "clinicUnknownError");
}

/** Deletes the account with a single request, however often it is called, and signs out. */
export function useDeleteAccount(code: string) {
  const { signOutAndClearData } = useSignOut();
  const [isDeleting, setIsDeleting] = useState(false);
  const [errorKey, setErrorKey] = useState<AppTextKey>();
  // Stays set after a success: there is nothing left to delete.
  const isSent = useRef(false);
  // Isn't reset by a later attempt, because that attempt is the one that needs to know.
  const isAnswerLost = useRef(false);

  const deleteAccount = async () => {
    if (isSent.current) return;
    // A ref changes at once, so a second call before the next render is stopped too.
    isSent.current = true;
    setIsDeleting(true);
    setErrorKey(undefined);
    const isSameUser = rememberUser();
    const refusal = await sendDeletion(code, isAnswerLost);
    // An earlier request, whose answer was lost, has deleted the account and ended the session.
    const isGone =
      isAnswerLost.current &&
      selectSignedOutReasonKey(getStore().getState()) === "verifyLoginError";
    // If the user changed during the request, its result no longer concerns this session. An
    // account found to be gone is the exception, as its session has ended already.
    if (!isSameUser() && !isGone) return;
    setIsDeleting(false);
    if (refusal && !isGone) {
      isSent.current = false;
      setErrorKey(refusal);
      return;
    }
    amplitudeLogger.logDeletedAccount();
    getStore().dispatch(accountDeleted());
    signOutAndClearData();
    showNotice("accountSettings_deleteAccountCompletedHeader");
  };

  return { deleteAccount, isDeleting, errorKey };
}
