import Play from "lucide-react-native/icons/play";
import Square from "lucide-react-native/icons/square";
import VolumeX from "lucide-react-native/icons/volume-x";
import { useImperativeHandle, type Ref } from "react";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import type { Icon } from "#/design/icons/Icon";
import type { TranslationPlayer } from "#/design/overlays/shownTranslation";
import type { ColorTheme } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import type { Culture, TranslationVariant } from "#/services/records";
import { useAppText } from "#/texts/appText";
import type { SoundEvents } from "./PhraseSoundPlayer";
import { usePhraseSound } from "./usePhraseSound";

interface TranslationButtonProps extends SoundEvents {
  /** Gets the player. */
  ref?: Ref<TranslationPlayer>;
  labelId: number;
  translationVariant: TranslationVariant;
  /** The recording's language. */
  targetLocale: Culture | undefined;
  /** Consent is asked before the phrase is played for the first time. */
  sensitiveWarning?: boolean;
  playOnMount?: boolean;
  /** Uses dark colours for a light background. */
  isReply?: boolean;
  colorTheme?: ColorTheme;
  playIcon?: Icon;
  stopIcon?: Icon;
  iconSize?: number;
}

/** Plays and stops the recorded voice of a phrase. */
export function TranslationButton({
  ref,
  labelId,
  translationVariant,
  targetLocale,
  sensitiveWarning = false,
  playOnMount = false,
  isReply = false,
  colorTheme,
  playIcon: PlayIcon = Play,
  stopIcon: StopIcon = Square,
  iconSize = 20,
  ...events
}: TranslationButtonProps) {
  const { player, canPlay, isLoading, isPlaying } = usePhraseSound({
    ...events,
    labelId,
    culture: targetLocale,
    variant: translationVariant,
    isSensitive: sensitiveWarning,
    playOnMount,
  });
  const labels = {
    play: useAppText("accessibility_play"),
    stop: useAppText("accessibility_pause"),
    missing: useAppText("sound_missingSoundAlertTitle"),
  };
  useImperativeHandle(ref, () => player, [player]);

  const ownColor = isReply ? atomColors.N80Jet : atomColors.N10White;
  const colors = colorTheme?.content.iconColor.icon ?? { normal: ownColor, pressed: ownColor };
  const Glyph = canPlay ? (isPlaying ? StopIcon : PlayIcon) : VolumeX;
  return (
    <PressableIcon
      iconWidth={iconSize}
      pressAreaAlignment={PressAreaAlignment.Right}
      accessibilityLabel={canPlay ? (isPlaying ? labels.stop : labels.play) : labels.missing}
      onPress={player.playOrStop}
      loadingComponent={{
        loading: isLoading,
        component: <ActivityIndicator size="small" color={colors.normal} />,
      }}
    >
      {({ pressed }) => {
        const color = pressed ? colors.pressed : colors.normal;
        return (
          <Glyph
            width={iconSize}
            height={iconSize}
            color={color}
            {...(canPlay && { fill: color })}
          />
        );
      }}
    </PressableIcon>
  );
}
