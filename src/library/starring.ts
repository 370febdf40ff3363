import {
  addYourLibraryItem,
  fetchYourLibraryItems,
  removeYourLibraryItem,
} from "#/organization/accountSection";
import { readNothing, readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend, type Failure } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { YourLibraryItem } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import { showNotice } from "#/texts/eventTexts";

type Context = "playlistActionBar" | "contextMenu";

const readLibraryItem = readRecord<YourLibraryItem>((record) =>
  typeof record.id === "number" ? (record as YourLibraryItem) : undefined,
);

/** Where only the answer got lost, the library tells. */
function askWhatCameOfIt({ why }: Failure): void {
  if (why === "unreachable") getStore().dispatch(fetchYourLibraryItems());
}

/** Puts a content group into the user's library. Tells whether it stands there now. */
export async function starContentGroup(contentGroupId: number, context: Context): Promise<boolean> {
  const answer = await askBackend(ApiEndpoints.yourLibrary(), readLibraryItem, {
    method: Methods.POST,
    data: { contentGroupId },
  });
  if (!answer.ok) {
    askWhatCameOfIt(answer);
    return false;
  }
  if (!answer.value.contentGroupId) return false;
  amplitudeLogger.logStarredPlaylistAddOrRemove(answer.value.contentGroupId, context, "add");
  getStore().dispatch(addYourLibraryItem(answer.value));
  showNotice("playlists_addedTo");
  return true;
}

/** Takes it out again. */
export async function unstar(
  { id, contentGroupId }: YourLibraryItem,
  context: Context,
): Promise<boolean> {
  const answer = await askBackend(ApiEndpoints.removeYourLibraryItem(id), readNothing, {
    method: Methods.DELETE,
  });
  if (!answer.ok) {
    askWhatCameOfIt(answer);
    return false;
  }
  if (contentGroupId)
    amplitudeLogger.logStarredPlaylistAddOrRemove(contentGroupId, context, "remove");
  getStore().dispatch(removeYourLibraryItem(id));
  showNotice("playlists_removedFrom");
  return true;
}
