import { ApiEndpoints } from "#/services/apiEndpoints";
import { readNothing } from "#/services/answerReaders";
import { type Answer, askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import { untilAnswered } from "../playlistCalls";

/** An order can be sent again without harm, which settles what came of a lost answer. */
export const saveLibraryOrder = (userLibraryItemIds: number[]): Promise<Answer<void>> =>
  untilAnswered(() =>
    askBackend(ApiEndpoints.reorderYourLibrary(), readNothing, {
      method: Methods.PUT,
      // A new playlist has no record of its own there yet.
      data: { userLibraryItemIds: userLibraryItemIds.filter((id) => id > 0) },
    }),
  );

export const saveClinicOrder = (clinicId: number, playlistIds: number[]): Promise<Answer<void>> =>
  untilAnswered(() =>
    askBackend(ApiEndpoints.clinicPlaylistOrder(clinicId), readNothing, {
      method: Methods.POST,
      data: { playlistIds },
    }),
  );
