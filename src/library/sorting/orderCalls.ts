import { ApiEndpoints } from "#/services/apiEndpoints";
import { readNothing } from "#/services/answerReaders";
import { type Answer, askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import { untilAnswered } from "../playlistCalls";
import type { Id } from "#/services/records";
import { isIdMadeHere } from "#/organization/accountSection";

/** Sent again if the answer gets lost, which does no harm. */
export const saveLibraryOrder = (userLibraryItemIds: Id[]): Promise<Answer<void>> =>
  untilAnswered(() =>
    askBackend(ApiEndpoints.reorderYourLibrary(), readNothing, {
      method: Methods.PUT,
      // The backend doesn't know the temporary id of a playlist that was just created.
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
