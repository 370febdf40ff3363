import { ApiEndpoints } from "#/services/apiEndpoints";
import { readNothing } from "#/services/answerReaders";
import { type Answer, askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import { untilAnswered } from "../playlistCalls";
import type { Id } from "#/services/records";
import { isIdMadeHere } from "#/organization/accountSection";

/** An order can be sent again without harm, which settles what came of a lost answer. */
export const saveLibraryOrder = (userLibraryItemIds: Id[]): Promise<Answer<void>> =>
  untilAnswered(() =>
    askBackend(ApiEndpoints.reorderYourLibrary(), readNothing, {
      method: Methods.PUT,
      // A new playlist has no record of its own there yet.
      data: { userLibraryItemIds: userLibraryItemIds.filter((id) => !isIdMadeHere(id)) },
    }),
  );

export const saveClinicOrder = (clinicId: Id, playlistIds: Id[]): Promise<Answer<void>> =>
  untilAnswered(() =>
    askBackend(ApiEndpoints.clinicPlaylistOrder(clinicId), readNothing, {
      method: Methods.POST,
      data: { playlistIds },
    }),
  );
