import Play from "lucide-react-native/icons/play";
import Square from "lucide-react-native/icons/square";
import { useEffect, useState } from "react";
import { StyleSheet, View } from "react-native";
import { PressableIcon } from "#/design/buttons/PressableIcon";
import { colorThemes } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { useAppText } from "#/texts/appText";

const SIZE = 64;
const { icon, background } = colorThemes.playlist.content.iconColor;

/** A player that has not said anything by then did not take the press. */
const LONGEST_SILENCE_MS = 1500;

interface FullscreenPlayButtonProps {
  isActive: boolean;
  isLoading: boolean;
  /** Gives false when the player can't take a press now. */
  onPress: () => boolean;
}

export function FullscreenPlayButton({ isActive, isLoading, onPress }: FullscreenPlayButtonProps) {
  const playText = useAppText("fullscreenTranslation_playTranslation");
  const stopText = useAppText("fullscreenTranslation_stopPlayback");
  // Shows the press at once; the player tells its state a moment later.
  const [isExpected, setExpected] = useState(false);
  const told = `${isActive} ${isLoading}`;
  const [lastTold, setLastTold] = useState(told);
  if (told !== lastTold) {
    setLastTold(told);
    if (isActive || !isLoading) setExpected(false);
  }
  useEffect(() => {
    if (!isExpected || isLoading) return;
    const timer = setTimeout(() => setExpected(false), LONGEST_SILENCE_MS);
    return () => clearTimeout(timer);
  }, [isExpected, isLoading]);
  const isPlaying = isActive || isExpected;
  const Glyph = isPlaying ? Square : Play;

  return (
    <PressableIcon
      iconWidth={SIZE}
      pressAreaSize={SIZE}
      accessibilityLabel={isPlaying ? stopText : playText}
      disabled={isLoading && !isPlaying}
      onPress={() => {
        if (onPress() && !isActive) setExpected(true);
      }}
      style={styles.button}
    >
      {({ pressed }) => (
        <View
          style={[
            styles.circle,
            { backgroundColor: pressed ? icon.pressed : background.normal },
            isLoading && !isPlaying && styles.waiting,
          ]}
        >
          <Glyph
            width={26}
            height={26}
            color={atomColors.N10White}
            fill={atomColors.N10White}
            style={isPlaying ? undefined : styles.play}
          />
        </View>
      )}
    </PressableIcon>
  );
}

const styles = StyleSheet.create({
  button: { top: -11, backgroundColor: atomColors.N10White },
  circle: {
    width: SIZE,
    height: SIZE,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: SIZE / 2,
  },
  waiting: { opacity: 0.5 },
  /** A triangle looks centred a little right of the middle. */
  play: { marginStart: 4 },
});
