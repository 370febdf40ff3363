import { useAppSelector } from "#/state/storeAccess";
import { playlistLimitation, selectDevicePlaylists } from "../playlistsSection";
import { startPlaylist } from "../sheets/startPlaylist";
import { LibraryCreatePlaylistButton } from "./LibraryCreatePlaylistButton";

/** The button for a new playlist, hidden when the limit is reached. */
export function NewPersonalPlaylist({ buttonSize }: { buttonSize: number }) {
  const isFull = useAppSelector(
    (state) => selectDevicePlaylists(state).length >= playlistLimitation,
  );
  return isFull ? null : (
    <LibraryCreatePlaylistButton buttonSize={buttonSize} onPress={() => startPlaylist()} />
  );
}
