import { useAppText } from "#/texts/appText";
import { useOwnText } from "#/texts/ownTexts";

/** What the buttons say that make a playlist out of another list. */
export function useCopyText(isCollection = false): string {
  const copyPlaylist = useAppText("playlists_copyPlaylist");
  const copyCollection = useOwnText("copyCollection");
  return isCollection ? copyCollection : copyPlaylist;
}
