import { useEffect, useState } from "react";
import { foldPhrases } from "#/content/phrasePairs";
import type { Playlist } from "#/services/records";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import {
  clearPendingPlaylistIconSelection,
  selectPendingPlaylistIconSelection,
} from "#/state/uiSection";
import { selectTranslations } from "#/texts/translationsSection";
import { type PlaylistDraft, selectPlaylistDraft, setPlaylistDraft } from "../playlistsSection";
import { beginDraft, removeFromDraft } from "./playlistDraft";

/** The playlist as it stands in the editor. */
export function usePlaylistDraft(playlist: Playlist) {
  const playlistId = playlist.id;
  const dispatch = useAppDispatch();
  const phrases = useAppSelector((state) =>
    foldPhrases(selectTranslations(state)[selectUserLocale(state) ?? ""]),
  );
  // Others may change the playlist meanwhile. That is for the saving to settle.
  const [opened] = useState(() => beginDraft(playlist, phrases));
  const stored = useAppSelector((state) => selectPlaylistDraft(state, playlistId));
  const draft = stored ?? opened;
  const change = (changes: Partial<PlaylistDraft>) =>
    dispatch(setPlaylistDraft({ playlistId, draft: { ...draft, ...changes } }));

  const pending = useAppSelector(selectPendingPlaylistIconSelection);
  useEffect(() => {
    if (pending?.playlistId !== playlistId) return;
    dispatch(setPlaylistDraft({ playlistId, draft: { ...draft, icon: pending.icon } }));
    dispatch(clearPendingPlaylistIconSelection());
  }, [pending, playlistId, draft, dispatch]);

  return {
    draft,
    hasChanges: stored !== undefined,
    shownPhrases: draft.labels.flatMap((labelId) => phrases[labelId] ?? []),
    rename: (name: string) => change({ name }),
    reorder: (labels: number[]) => change({ labels }),
    remove: (labelId: number) => change(removeFromDraft(draft, labelId)),
    discard: () => dispatch(setPlaylistDraft({ playlistId })),
  };
}
