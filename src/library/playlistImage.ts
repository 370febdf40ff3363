import type { ImageName } from "#/design/images/imageNames";
import type { Playlist } from "#/services/records";

/** The playlist's own icon, or the built-in one of its kind. */
export function getPlaylistImage(
  { imageUrl }: Pick<Playlist, "imageUrl">,
  isClinicPlaylist: boolean,
): string {
  const builtIn: ImageName = isClinicPlaylist ? "CLINIC_PLAYLIST" : "PLAYLIST";
  return imageUrl || builtIn;
}
