/*
 * Adds content groups to the user's library and removes them, first on the backend and then in the
 * store. Both directions remember the user before the request and ignore the outcome if that user
 * has changed by the time it arrives. Otherwise the user gets a notice, and a success is also
 * logged.
 */
import { addYourLibraryItem, removeYourLibraryItem } from "#/organization/accountSection";
import { rememberUser } from "#/organization/rememberUser";
import { isId, readList, readRecord, type ReadRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { type Answer, askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { YourLibraryItem } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import { showNotice } from "#/texts/eventTexts";
import { removeForGood, whileUserWaits } from "./playlistCalls";

type Context = "playlistActionBar" | "contextMenu";

/**
 * Only the id is checked here. Other fields are taken over as they come, which is why
 * starContentGroup tests contentGroupId itself.
 */
const readItem: ReadRecord<YourLibraryItem> = (record) =>
  isId(record.id) ? (record as YourLibraryItem) : undefined;

/** If the answer gets lost, the user's library is fetched to see whether the group was added. */
async function addToLibrary(contentGroupId: number): Promise<Answer<YourLibraryItem>> {
  const address = ApiEndpoints.yourLibrary();
  const answer = await askBackend(address, readRecord(readItem), {
    ...whileUserWaits,
    method: Methods.POST,
    data: { contentGroupId },
  });
  // Only "unreachable" leaves open whether the request got through. Any other failure is final and
  // needs no second look.
  if (answer.ok || answer.why !== "unreachable") return answer;
  const library = await askBackend(address, readList(readItem), whileUserWaits);
  const added = library.ok && library.value.find((item) => item.contentGroupId === contentGroupId);
  // If the library can't be read either, or lacks the group, the first failure is reported.
  return added ? { ok: true, value: added } : answer;
}

/** Puts a content group into the user's library. */
export async function starContentGroup(contentGroupId: number, context: Context): Promise<void> {
  const isSameUser = rememberUser();
  const answer = await addToLibrary(contentGroupId);
  if (!isSameUser()) return;
  if (!answer.ok || !answer.value.contentGroupId) {
    showNotice("genericError_withTryAgain");
    return;
  }
  amplitudeLogger.logStarredPlaylistAddOrRemove(answer.value.contentGroupId, context, "add");
  getStore().dispatch(addYourLibraryItem(answer.value));
  showNotice("playlists_addedTo");
}

/** Removes a content group from the user's library. */
export async function unstar(
  { id, contentGroupId }: YourLibraryItem,
  context: Context,
): Promise<void> {
  const isSameUser = rememberUser();
  const removal = await removeForGood(ApiEndpoints.removeYourLibraryItem(id));
  if (!isSameUser()) return;
  // Any outcome but "failed" counts as removed.
  if (removal === "failed") {
    showNotice("genericError_withTryAgain");
    return;
  }
  // An item without a content group is still removed, just not logged.
  if (contentGroupId)
    amplitudeLogger.logStarredPlaylistAddOrRemove(contentGroupId, context, "remove");
  getStore().dispatch(removeYourLibraryItem(id));
  showNotice("playlists_removedFrom");
}
