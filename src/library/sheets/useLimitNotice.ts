import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { playlistLimitation, selectDevicePlaylists } from "../playlistsSection";

/** Said where another personal playlist would be one too many, before anybody gives it a name. */
export function useLimitNotice(): string | undefined {
  const isFull = useAppSelector(
    (state) => selectDevicePlaylists(state).length >= playlistLimitation,
  );
  const notice = useAppText("playlists_limitReachedBody");
  return isFull ? notice : undefined;
}
