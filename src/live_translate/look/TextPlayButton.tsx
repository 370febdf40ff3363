import { PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { useWatched } from "#/platform/Watched";
import type { TextPlayer } from "../speech/GeneratedAudioPlayer";
import { LiveTranslatePlayButton } from "./LiveTranslatePlayButton";

interface TextPlayButtonProps {
  player: TextPlayer;
  colors: { iconColor: string; pressedIconColor: string };
}

/** Plays and stops the generated speech of one text. */
export function TextPlayButton({ player, colors }: TextPlayButtonProps) {
  const { status } = useWatched(player.state);
  return (
    <LiveTranslatePlayButton
      status={status}
      onPress={player.playOrStop}
      colors={colors}
      pressAreaAlignment={PressAreaAlignment.Right}
    />
  );
}
