import { useEffect } from "react";
import { selectCurrentClinic } from "#/organization/accountSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { fetchClinicPlaylists } from "./playlistsSection";

/** For what can be opened before the library has been shown: brings the clinic's playlists up to date. */
export function useFetchedClinicPlaylists(areNeeded = true): void {
  const dispatch = useAppDispatch();
  const clinicId = useAppSelector((state) => selectCurrentClinic(state)?.id);
  useEffect(() => {
    if (areNeeded && clinicId !== undefined) dispatch(fetchClinicPlaylists(clinicId));
  }, [areNeeded, clinicId, dispatch]);
}
