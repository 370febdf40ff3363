/*
 * Ties one player of generated speech to the component that uses it. The player's state is watched
 * for rendering, while focus and blur of the surrounding screen bring it to the front or take it
 * away.
 */
import { NavigationContext } from "@react-navigation/native";
import { use, useEffect, useState } from "react";
import { needsPress } from "#/platform/audioPlayback/needsPress";
import { selectSoundPlaySpeed } from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import { useWatched } from "#/state/Watched";
import { alertGeneral } from "#/texts/generalAlert";
import { GeneratedAudioPlayer, type StatusListener } from "./GeneratedAudioPlayer";
import { speechTurns } from "./streamingTts";

const means = {
  turns: speechTurns,
  getSpeed: () => selectSoundPlaySpeed(getStore().getState()),
  onFailure: (error: unknown) => {
    if (!needsPress(error)) void alertGeneral();
  },
};

/** A player of generated speech for a screen or a sheet. It falls silent when that is left. */
export function useStreamingGeneratedAudioPlayback({
  onStatusChange,
}: { onStatusChange?: StatusListener } = {}) {
  // Sheets stand outside all screens.
  const navigation = use(NavigationContext);
  // The initializer runs only for the first render, so later renders keep the same player. Without
  // a navigation context it starts as being in front.
  const [player] = useState(() => new GeneratedAudioPlayer(means, navigation?.isFocused() ?? true));
  const { status, activePlaybackId } = useWatched(player.state);

  useEffect(() => player.reportTo(onStatusChange), [player, onStatusChange]);

  useEffect(() => {
    // The screen may have gained focus before the listeners were added, and the cleanup of an
    // earlier run has left the front.
    if (navigation?.isFocused() ?? true) player.comeToFront();
    const stopListening = [
      navigation?.addListener("focus", player.comeToFront),
      navigation?.addListener("blur", player.leaveFront),
    ];
    return () => {
      for (const stop of stopListening) stop?.();
      player.leaveFront();
    };
  }, [navigation, player]);

  // Taken off the player, so these must work without it as receiver.
  const { play, stop, toggle } = player;
  return { activePlaybackId, play, status, stop, toggle };
}
