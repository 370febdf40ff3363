import MicVocal from "lucide-react-native/icons/mic-vocal";
import Square from "lucide-react-native/icons/square";
import { useState } from "react";
import { watchDoublePresses } from "#/design/buttons/doublePress";
import type { IconProps } from "#/design/icons/Icon";
import { HandsFreeButton } from "../controls/HandsFreeButton";
import { handsFreeButtonColors } from "#/live_translate/look/liveTranslateStyles";
import { useHandsFreeButtonSize } from "../controls/HandsFreeFoot";
import { useWatched } from "#/platform/Watched";
import { useAppText } from "#/texts/appText";
import type { ConversationControls } from "../conversationState";

/** Starts and stops the conversation. Pulses while the microphone is open. */
export function ConversationButton({ conversation }: { conversation: ConversationControls }) {
  const { state } = conversation;
  const isActive = useWatched(state, (now) => now.isActive);
  const isAvailable = useWatched(state, (now) => now.isAvailable);
  const isListening = useWatched(state, ({ activity }) => activity === "listening");
  const amplitude = useWatched(conversation.amplitude);
  const [isDoublePress] = useState(watchDoublePresses);
  const start = useAppText("handsFree_start");
  const stop = useAppText("handsFree_stop");
  return (
    <HandsFreeButton
      buttonSize={useHandsFreeButtonSize()}
      control={{
        accessibilityLabel: isActive ? stop : start,
        buttonColors: handsFreeButtonColors,
        icon: isActive ? StopIcon : MicVocal,
        disabled: !isActive && !isAvailable,
        amplitude: isListening ? amplitude : 0,
        showMist: isListening,
        onPress: () => {
          if (isDoublePress()) return;
          void (isActive ? conversation.stop() : conversation.start());
        },
      }}
    />
  );
}

const StopIcon = ({ color, width, height }: IconProps) => (
  <Square color={color} fill={color} width={width} height={height} />
);
