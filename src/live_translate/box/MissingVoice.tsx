import VolumeX from "lucide-react-native/icons/volume-x";
import { alertMissingSound } from "#/content/sounds/soundMeans";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { useAppText } from "#/texts/appText";

/** Replaces the play button where the language has no machine voice. A press explains what to do. */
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
