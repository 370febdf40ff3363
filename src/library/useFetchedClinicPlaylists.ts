import { useEffect } from "react";
import { selectCurrentClinic } from "#/organization/accountSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { fetchClinicPlaylists } from "./playlistsSection";

/** Fetches the clinic's playlists, for screens that can be opened before the library. */
export function useFetchedClinicPlaylists(areNeeded = true): void {
  const dispatch = useAppDispatch();
  const clinicId = useAppSelector((state) => selectCurrentClinic(state)?.id);
  useEffect(() => {
    if (areNeeded && clinicId !== undefined) dispatch(fetchClinicPlaylists(clinicId));
  }, [areNeeded, clinicId, dispatch]);
}
