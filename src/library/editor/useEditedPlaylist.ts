import { useEffect, useEffectEvent, useRef, useState } from "react";
import { foldPhrases } from "#/content/phrasePairs";
import type { PhraseTranslation, Playlist, PlaylistIcon } from "#/services/records";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import {
  clearPendingPlaylistIconSelection,
  selectPendingPlaylistIconSelection,
} from "#/state/uiSection";
import { selectTranslations } from "#/texts/translationsSection";
import { reorderItemsFromDragOrder } from "../sorting/reorderItemsFromDragOrder";
import type { EditedPlaylist } from "./savePlaylist";

/** The editor's own copy of a playlist, which goes when the editor closes. */
export function useEditedPlaylist(playlist: Playlist) {
  const dispatch = useAppDispatch();
  const [edited, setEdited] = useState<EditedPlaylist>(() => ({
    name: playlist.name,
    labels: [...new Set(playlist.labels)],
    removedIds: [],
  }));
  const newest = useRef(edited);
  const change = (update: (now: EditedPlaylist) => Partial<EditedPlaylist>) => {
    newest.current = { ...newest.current, ...update(newest.current) };
    setEdited(newest.current);
  };

  const pending = useAppSelector(selectPendingPlaylistIconSelection);
  const takeIcon = useEffectEvent((icon: PlaylistIcon) => {
    change(() => ({ icon }));
    dispatch(clearPendingPlaylistIconSelection());
  });
  useEffect(() => {
    if (pending?.playlistId === playlist.id) takeIcon(pending.icon);
  }, [pending, playlist.id]);

  const phrases = useAppSelector((state) =>
    foldPhrases(selectTranslations(state)[selectUserLocale(state) ?? ""]),
  );
  return {
    edited,
    getNewest: () => newest.current,
    /** Those that exist in the user's language. */
    shownPhrases: edited.labels.flatMap((labelId) => phrases[labelId] ?? []),
    rename: (name: string) => change(() => ({ name })),
    reorder: (shown: PhraseTranslation[]) =>
      change(({ labels }) => {
        const all = labels.map((id) => ({ id }));
        return { labels: reorderItemsFromDragOrder(all, shown).map(({ id }) => id) };
      }),
    remove: (labelId: number) =>
      change(({ labels, removedIds }) => ({
        labels: labels.filter((id) => id !== labelId),
        removedIds: [...removedIds, labelId],
      })),
  };
}
