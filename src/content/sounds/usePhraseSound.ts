import { useEffect, useMemo } from "react";
import { useIsInFront } from "#/routes/useIsInFront";
import { useWhenLeft } from "#/routes/useWhenLeft";
import type { Culture, TranslationVariant } from "#/services/records";
import { useWatched } from "#/platform/Watched";
import { PhraseSoundPlayer, type SoundEvents } from "./PhraseSoundPlayer";
import { hasSoundName } from "./hasSoundName";
import { createSoundMeans } from "./soundMeans";

interface PhraseSoundOptions extends SoundEvents {
  labelId: number;
  /** The recording's language; nothing can be played before it is known. */
  culture: Culture | undefined;
  variant: TranslationVariant;
  isSensitive: boolean;
  playOnMount: boolean;
}

/** The player of one recording. Its sound stops with another recording, on another screen and with the view. */
export function usePhraseSound({
  labelId,
  culture = "",
  variant,
  isSensitive,
  playOnMount,
  onTranslationPlayed,
  onPlayStop,
  onPlaybackFinished,
}: PhraseSoundOptions) {
  const { soundChecksum, type, text } = variant;
  const player = useMemo(() => {
    const sound = { labelId, culture, variant: { soundChecksum, type, text } };
    return new PhraseSoundPlayer(
      createSoundMeans(sound, isSensitive),
      culture !== "" && hasSoundName(sound.variant),
    );
  }, [labelId, culture, soundChecksum, type, text, isSensitive]);

  useEffect(() => {
    player.tell({ onTranslationPlayed, onPlayStop, onPlaybackFinished });
  }, [player, onTranslationPlayed, onPlayStop, onPlaybackFinished]);
  useEffect(() => void player.prepare(), [player]);
  useWhenLeft(player.leave);
  const isInFront = useIsInFront();
  useEffect(() => {
    // The setting may be turned on over an open phrase.
    if (playOnMount && isInFront()) player.autoplay().catch(() => undefined);
    // The recording that takes this one's place is not played unasked.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [playOnMount]);

  return { player, ...useWatched(player.state) };
}
