import { useAppSelector } from "#/state/storeAccess";
import { playlistLimitation, selectDevicePlaylists } from "../playlistsSection";
import { startPlaylist } from "../sheets/startPlaylist";
import { LibraryCreatePlaylistButton } from "./LibraryCreatePlaylistButton";

/** Offers another playlist, until the user has as many as are allowed. */
export function NewPersonalPlaylist({ buttonSize }: { buttonSize: number }) {
  const isFull = useAppSelector(
    (state) => selectDevicePlaylists(state).length >= playlistLimitation,
  );
  return isFull ? null : (
    <LibraryCreatePlaylistButton buttonSize={buttonSize} onPress={() => startPlaylist()} />
  );
}
