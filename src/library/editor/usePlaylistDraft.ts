import { useEffect, useEffectEvent, useState } from "react";
import { foldPhrases } from "#/content/phrasePairs";
import type { PhraseTranslation, Playlist, PlaylistIcon } from "#/services/records";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import {
  clearPendingPlaylistIconSelection,
  selectPendingPlaylistIconSelection,
} from "#/state/uiSection";
import { sameData } from "#/texts/sameData";
import { selectTranslations } from "#/texts/translationsSection";
import { selectPlaylistById } from "../playlistsSection";
import { beginDraft, joinDraft, removeFromDraft } from "./playlistDraft";
import {
  type PlaylistDraft,
  selectArePlaylistDraftsRead,
  selectPlaylistDraft,
  setPlaylistDraft,
} from "./playlistDraftsSection";

/** The playlist as it stands in the editor. */
export function usePlaylistDraft(playlist: Playlist) {
  const playlistId = playlist.id;
  const dispatch = useAppDispatch();
  const phrases = useAppSelector((state) =>
    foldPhrases(selectTranslations(state)[selectUserLocale(state) ?? ""]),
  );
  // Others may change the playlist meanwhile. That is for the saving to settle.
  const [opened, setOpened] = useState(() => beginDraft(playlist, phrases));
  const stored = useAppSelector((state) => selectPlaylistDraft(state, playlistId));
  const draft = stored ?? opened;
  /** The newest one, whatever was drawn last. So a typed letter draws no phrase anew. */
  const getNow = () => selectPlaylistDraft(getStore().getState(), playlistId) ?? opened;
  const change = (update: (now: PlaylistDraft) => PlaylistDraft) => {
    const next = update(getNow());
    // What is as it was before is no change.
    dispatch(setPlaylistDraft({ playlistId, draft: sameData(next, opened) ? undefined : next }));
  };

  const joinLeftDraft = useEffectEvent(() => {
    if (stored) change((left) => joinDraft(left, playlist, phrases));
  });
  const areDraftsRead = useAppSelector(selectArePlaylistDraftsRead);
  useEffect(() => joinLeftDraft(), [areDraftsRead]);

  const pending = useAppSelector(selectPendingPlaylistIconSelection);
  const takeIcon = useEffectEvent((icon: PlaylistIcon) => {
    change((now) => ({ ...now, icon }));
    dispatch(clearPendingPlaylistIconSelection());
  });
  useEffect(() => {
    if (pending?.playlistId === playlistId) takeIcon(pending.icon);
  }, [pending, playlistId]);

  return {
    draft,
    getNow,
    hasChanges: stored !== undefined,
    shownPhrases: draft.labels.flatMap((labelId) => phrases[labelId] ?? []),
    rename: (name: string) => change((now) => ({ ...now, name })),
    reorder: (reordered: PhraseTranslation[]) =>
      change((now) => ({ ...now, labels: reordered.map(({ id }) => id) })),
    remove: (labelId: number) => change((now) => removeFromDraft(now, labelId)),
    discard: () => dispatch(setPlaylistDraft({ playlistId })),
    /** Everything is saved. Whoever has looked at something else meanwhile comes back to that. */
    startOver: () => {
      const found = selectPlaylistById(getStore().getState(), playlistId);
      if (found) setOpened(beginDraft(found.playlist, phrases));
    },
  };
}
