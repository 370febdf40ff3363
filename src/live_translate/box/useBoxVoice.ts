/*
 * Ties the playback control of one output box to the fullscreen viewer, to analytics and to
 * automatic playback. The box supplies a ref to its controller, and state changes go to the viewer
 * along with that same ref. Opening the viewer registers the ref and then dispatches a snapshot of
 * the text and the playback flags. Automatic playback runs in an effect, so the controller has to
 * be attached by the end of the commit.
 */
import { type RefObject, useCallback, useEffect, useEffectEvent } from "react";
import {
  type FullscreenPlaybackController,
  type PlaybackState,
  setFullscreenPlaybackController,
  tellFullscreenViewer,
} from "#/design/overlays/fullscreenPlaybackController";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { selectTargetLanguage } from "#/state/settingsSection";
import { useAppDispatch } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { openFullscreenViewer } from "#/state/uiSection";
import type { LiveTranslateOutputBoxProps } from "./LiveTranslateOutputBox";

/** What the voice of a box tells others: the analytics, and the viewer while that shows this very text. */
export function useBoxVoice(
  props: LiveTranslateOutputBoxProps,
  controlRef: RefObject<FullscreenPlaybackController | null>,
  text: string,
  hasImages: boolean,
) {
  const dispatch = useAppDispatch();
  const onStateChange = useCallback(
    (change: Partial<PlaybackState>) => tellFullscreenViewer(controlRef, change),
    [controlRef],
  );

  const openViewer = (activeTab: "image" | "translation") => {
    const labelId = props.verifiedLabel?.id;
    // Registered before the dispatch, so that a controller is in place when the viewer opens. The
    // flags sent below show only this moment; later changes go through `onStateChange`.
    setFullscreenPlaybackController(controlRef);
    dispatch(
      openFullscreenViewer({
        source: "liveTranslate",
        activeTab,
        translationText: text,
        translationLanguage: props.languageCode,
        phraseId: labelId,
        verifiedLabelId: labelId,
        hasImageSupport: hasImages,
        hasPlaybackControl: controlRef.current?.canPlay ?? false,
        isPlaybackLoading: controlRef.current?.isLoading ?? false,
        isPlaybackActive: controlRef.current?.isPlaying ?? false,
      }),
    );
  };
  return {
    controlRef,
    onStateChange,
    openViewer,
    onTranslationPlayed: props.onTranslationPlayed,
    onHeard: () => logSoundPlayed(props),
  };
}

function logSoundPlayed({
  languageCode,
  isSourceLanguage = false,
  currentDriverLanguage: driver,
  verifiedLabel,
}: LiveTranslateOutputBoxProps): void {
  const patient = selectTargetLanguage(getStore().getState());
  // Without both languages there is no pair to report, so nothing is logged.
  if (!driver || !patient) return;
  const isDriver = driver.languageCode === languageCode;
  const played = (isDriver ? driver : patient).languageCode;
  const other = (isDriver ? patient : driver).languageCode;
  // With a driver in Swedish and a patient in Arabic, playing the Arabic translation gives source
  // Swedish and target Arabic. If the Arabic box holds the source text instead, the pair is Arabic
  // to Swedish.
  const [source, target] = isSourceLanguage ? [played, other] : [other, played];
  amplitudeLogger.logLiveTranslateSoundPlayed({
    sourceCultureCode: source,
    targetCultureCode: target,
    playedSourceLanguage: isSourceLanguage,
    verifiedPhraseLabelId: verifiedLabel?.id,
    source: "live-translate",
  });
}

/** Plays what is to be heard unasked, once. */
export function useAutoplay(
  { autoPlayRequestKey: key, onAutoPlayConsumed }: LiveTranslateOutputBoxProps,
  controlRef: RefObject<FullscreenPlaybackController | null>,
): void {
  // An effect event sees the newest callback without being a dependency, so a render with another
  // `onAutoPlayConsumed` doesn't play the text again.
  const play = useEffectEvent((wanted: string) => {
    // A withheld translation has no voice.
    if (!controlRef.current) return;
    onAutoPlayConsumed?.(wanted);
    controlRef.current.playOrStop();
  });
  useEffect(() => {
    if (key !== undefined) play(key);
  }, [key]);
}
