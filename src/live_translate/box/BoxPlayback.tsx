/*
 * Gives a box its voice button in one of three forms: a recorded phrase, a generated voice, or a
 * notice that there is no voice. The two that can play also work by remote control: they fill
 * `controlRef`, so that its owner can play or stop them, and they report through `onStateChange`
 * whether they can play, are loading or are playing. That state isn't kept here; it comes from the
 * recording's button or from the `GeneratedAudioControl` that is passed in.
 */
import VolumeX from "lucide-react-native/icons/volume-x";
import { useEffect, useImperativeHandle, type RefObject } from "react";
import type {
  FullscreenPlaybackController,
  PlaybackState,
} from "#/design/overlays/fullscreenPlaybackController";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { alertMissingSound } from "#/content/sounds/soundMeans";
import { TranslationButton } from "#/content/sounds/TranslationButton";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import type { Culture } from "#/services/records";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppText } from "#/texts/appText";
import { LiveTranslatePlayButton } from "../look/LiveTranslatePlayButton";
import type { LiveTranslateRoleColors } from "../look/roleColors";
import type { GeneratedAudioStatus } from "../speech/StreamingTtsRequest";
import type { PhraseLabel } from "../translation/fetchExactPhraseMatch";

/** The machine's voice for the text of one box. */
export interface GeneratedAudioControl {
  /** Plays, or stops what plays. */
  onPress: (onPlaybackStart?: () => void) => void;
  stop: () => void;
  status: GeneratedAudioStatus;
}

interface PlaybackProps {
  controlRef: RefObject<FullscreenPlaybackController | null>;
  /**
   * Gets a partial state, so the receiver has to merge it: a recording reports one field at a
   * time.
   */
  onStateChange: (state: Partial<PlaybackState>) => void;
  /** A press was accepted. */
  onTranslationPlayed?: () => void;
  /**
   * The recording's button gets it as `onPlayStop`, while the generated voice passes it on as the
   * callback for the start of playback.
   */
  onHeard: () => void;
}

interface RecordedVoiceProps extends PlaybackProps {
  label: PhraseLabel;
  role: LiveTranslateRole;
  languageCode?: Culture;
  onFinished?: () => void;
}

/** The recording of a verified phrase. */
export function RecordedVoice({
  label,
  role,
  languageCode,
  controlRef,
  onStateChange,
  onTranslationPlayed,
  onHeard,
  onFinished,
}: RecordedVoiceProps) {
  const isPatient = role === LiveTranslateRole.Responder;
  const colorTheme = useColorTheme(isPatient ? "playlist" : "area");
  // The first variant is the one that plays. A label without variants shows no button, and
  // `controlRef` isn't filled then.
  const [variant] = label.variants;
  if (!variant) return null;
  return (
    <TranslationButton
      ref={controlRef}
      labelId={label.id}
      translationVariant={variant}
      targetLocale={languageCode}
      colorTheme={colorTheme}
      iconSize={24}
      onTranslationPlayed={onTranslationPlayed}
      onPlayStop={onHeard}
      onPlaybackFinished={onFinished}
      onPlaybackStateChange={(isPlaying) => onStateChange({ isPlaying })}
      onPlaybackAvailabilityChange={(canPlay) => onStateChange({ canPlay })}
      onPlaybackLoadingChange={(isLoading) => onStateChange({ isLoading })}
    />
  );
}

/** In place of the voice where nobody speaks the language: a press says what to do. */
export function MissingVoice({ color }: { color: string }) {
  return (
    <PressableIcon
      iconWidth={24}
      pressAreaAlignment={PressAreaAlignment.Right}
      accessibilityLabel={useAppText("sound_missingSoundAlertTitle")}
      onPress={alertMissingSound}
    >
      <VolumeX width={24} height={24} color={color} />
    </PressableIcon>
  );
}

interface MachineVoiceProps extends PlaybackProps {
  control: GeneratedAudioControl;
  colors: LiveTranslateRoleColors;
}

export function MachineVoice({
  control,
  colors,
  controlRef,
  onStateChange,
  onTranslationPlayed,
  onHeard,
}: MachineVoiceProps) {
  const { status, stop } = control;
  const isLoading = status === "generatingAudio";
  const isPlaying = status === "playingAudio";
  // Shared by the button and the remote control. The button calls `onTranslationPlayed` itself
  // beforehand, so a start by remote control doesn't report it from here.
  const press = () => control.onPress(onHeard);
  // Has no dependency list, so the handle is renewed after each render. With an empty list it
  // would keep the status and the control of the first render.
  useImperativeHandle(controlRef, () => ({
    playOrStop: press,
    stop,
    canPlay: true,
    isLoading,
    isPlaying,
  }));
  // The receiver's function should keep its identity between renders, for example through
  // `useCallback`: a new one each time would run this effect after every render.
  useEffect(
    () => onStateChange({ canPlay: true, isLoading, isPlaying }),
    [isLoading, isPlaying, onStateChange],
  );
  return (
    <LiveTranslatePlayButton
      status={status}
      onPress={() => {
        onTranslationPlayed?.();
        press();
      }}
      colors={{
        iconColor: colors.actionIconColor,
        pressedIconColor: colors.pressedButtonColors.color,
      }}
      pressAreaAlignment={PressAreaAlignment.Right}
    />
  );
}
