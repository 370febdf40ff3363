/*
 * Gives a component one audio player for its lifetime and ties that player to the navigation
 * focus. Texts passed to the returned function become requests with the current organization and a
 * cache key, and all these players speak through the same shared turns.
 */
import { NavigationContext } from "@react-navigation/native";
import { use, useEffect, useState } from "react";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { needsPress } from "#/platform/audioPlayback/needsPress";
import { selectSoundPlaySpeed } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { alertGeneral } from "#/texts/generalAlert";
import { GeneratedAudioPlayer, type TextPlayer } from "./GeneratedAudioPlayer";
import type { StreamingTtsRequest } from "./StreamingTtsRequest";
import { speechTurns } from "./streamingTts";

const means = {
  turns: speechTurns,
  // Reads the store at each play, so a changed speed applies to the next speech without a new
  // player.
  getSpeed: () => selectSoundPlaySpeed(getStore().getState()),
  onFailure: (error: unknown) => {
    // Playback that only lacks a user's press raises no alert.
    if (!needsPress(error)) void alertGeneral(error);
  },
};

type SpokenText = Pick<
  StreamingTtsRequest,
  "playbackId" | "text" | "cultureCode" | "onPlaybackStart"
>;

/**
 * Returns a function that gives the player for a text. A screen or sheet plays one text at a time, and stops when it
 * is left.
 */
export function useGeneratedSpeech(): (text: SpokenText) => TextPlayer {
  // Sheets are rendered outside all screens, without a navigation.
  const navigation = use(NavigationContext);
  // Created once. Without a navigation the player counts as being in front.
  const [speech] = useState(() => new GeneratedAudioPlayer(means, navigation?.isFocused() ?? true));
  const organizationId = useAppSelector(selectCurrentOrganization)?.id;

  useEffect(() => {
    // The focus may have changed between the first render and this effect, before the listeners
    // existed.
    if (navigation?.isFocused() ?? true) speech.comeToFront();
    const stopListening = [
      navigation?.addListener("focus", speech.comeToFront),
      navigation?.addListener("blur", speech.leaveFront),
    ];
    return () => {
      for (const stop of stopListening) stop?.();
      // A sheet without a navigation gets no blur event, so this is what stops its speech when it
      // closes.
      speech.leaveFront();
    };
  }, [navigation, speech]);

  // Without an organization, the Spanish text "Hola" gets the key "none:es-ES:Hola". Another
  // organization or dialect gives another key, so their kept sounds never mix.
  return (text) =>
    speech.playerOf({
      ...text,
      organizationId,
      requestKey: `${organizationId ?? "none"}:${text.cultureCode}:${text.text}`,
    });
}
