import Play from "lucide-react-native/icons/play";
import Square from "lucide-react-native/icons/square";
import { useState } from "react";
import type { StyleProp, ViewStyle } from "react-native";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { watchDoublePresses } from "#/design/buttons/doublePress";
import { PressableIcon, type PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { atomColors } from "#/design/tokens/atomColors";
import { useAppText } from "#/texts/appText";
import type { GeneratedAudioStatus } from "../speech/StreamingTtsRequest";

const ICON_SIZE = 22;

interface LiveTranslatePlayButtonProps {
  status: GeneratedAudioStatus;
  onPress: () => void;
  disabled?: boolean;
  colors: { iconColor: string; pressedIconColor: string };
  pressAreaAlignment?: PressAreaAlignment;
  style?: StyleProp<ViewStyle>;
}

/** Plays and stops generated speech. A press while the speech is loading cancels it. */
export function LiveTranslatePlayButton({
  status,
  onPress,
  disabled = false,
  colors: { iconColor, pressedIconColor },
  pressAreaAlignment,
  style,
}: LiveTranslatePlayButtonProps) {
  const play = useAppText("accessibility_play");
  const pause = useAppText("accessibility_pause");
  const [isDoublePress] = useState(watchDoublePresses);

  return (
    <PressableIcon
      iconWidth={ICON_SIZE}
      accessibilityLabel={`${play} ${pause}`}
      accessibilityState={{ busy: status === "generatingAudio" }}
      onPress={() => {
        if (!isDoublePress()) onPress();
      }}
      disabled={disabled}
      testID={`play-button-${status}`}
      pressAreaAlignment={pressAreaAlignment}
      style={style}
    >
      {({ pressed }) => {
        if (status === "generatingAudio")
          return <ActivityIndicator size="small" color={iconColor} />;
        const activeColor = pressed ? pressedIconColor : iconColor;
        const isPlaying = status === "playingAudio";
        const color = disabled && !isPlaying ? atomColors.N60SpanishGray : activeColor;
        const Glyph = isPlaying ? Square : Play;
        return <Glyph width={ICON_SIZE} height={ICON_SIZE} color={color} fill={color} />;
      }}
    </PressableIcon>
  );
}
