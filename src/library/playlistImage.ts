import type { ImageName } from "#/design/images/imageNames";
import type { Playlist } from "#/services/records";

/** The picture that somebody gave it, or that of its kind. */
export function getPlaylistImage(
  { imageUrl }: Pick<Playlist, "imageUrl">,
  isClinicPlaylist: boolean,
): string {
  const builtIn: ImageName = isClinicPlaylist ? "CLINIC_PLAYLIST" : "PLAYLIST";
  return imageUrl || builtIn;
}
