/*
 * Handles the sound side of a box: one function logs a playback, the other starts a requested one.
 */
import { useEffect, useEffectEvent } from "react";
import type { TranslationPlayer } from "#/design/overlays/shownTranslation";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { selectTargetLanguage } from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import type { LiveTranslateOutputBoxProps } from "./LiveTranslateOutputBoxProps";

export function logSoundPlayed({
  languageCode,
  isSourceLanguage = false,
  currentDriverLanguage: driver,
  verifiedLabel,
}: LiveTranslateOutputBoxProps): void {
  const patient = selectTargetLanguage(getStore().getState());
  if (!driver || !patient) return;
  // Any language code other than the driver's counts as the patient's.
  const isDriver = driver.languageCode === languageCode;
  const played = (isDriver ? driver : patient).languageCode;
  const other = (isDriver ? patient : driver).languageCode;
  // With a German driver and a Ukrainian patient, playing the Ukrainian translation logs German to
  // Ukrainian. Playing entered Ukrainian text logs Ukrainian to German.
  const [source, target] = isSourceLanguage ? [played, other] : [other, played];
  amplitudeLogger.logLiveTranslateSoundPlayed({
    sourceCultureCode: source,
    targetCultureCode: target,
    playedSourceLanguage: isSourceLanguage,
    verifiedPhraseLabelId: verifiedLabel?.id,
    source: "live-translate",
  });
}

/** Plays a new result automatically, once. */
export function useAutoplay(
  { autoPlayRequestKey: key, onAutoPlayConsumed }: LiveTranslateOutputBoxProps,
  getPlayer: () => TranslationPlayer | undefined,
): void {
  // An effect event sees the latest getPlayer and callback, while the effect below depends on the
  // key alone.
  const play = useEffectEvent((wanted: string) => {
    const player = getPlayer();
    // A withheld translation has no player.
    if (!player) return;
    // The key is used up even if the player can't play, but not when there is no player.
    onAutoPlayConsumed?.(wanted);
    // A missing recording is reported only after a press.
    if (player.state.get().canPlay) player.playOrStop();
  });
  useEffect(() => {
    if (key !== undefined) play(key);
  }, [key]);
}
