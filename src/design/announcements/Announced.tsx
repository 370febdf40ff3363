import { useEffect, useState } from "react";
import { Platform, View, type ViewProps } from "react-native";
import { accessibility } from "#/platform/accessibility";
import { audioMode } from "#/platform/audioMode";
import { useWatched } from "#/platform/Watched";

interface AnnouncedProps extends ViewProps {
  /** Read out when it appears and whenever it changes. Undefined if there is nothing to read. */
  text: string | undefined;
  /** For errors and questions: interrupts what the screen reader is reading. */
  isUrgent?: boolean;
}

/**
 * Shows a message that the user hasn't asked for, and has it read out by screen readers. While the microphone is open
 * nothing is read, since it would be recorded as speech. Urgent messages are read afterwards if they are still shown.
 *
 * Browsers only read changes inside an existing view, so a view that isn't urgent has to stay mounted when it is empty.
 */
export function Announced({ text, isUrgent = false, ...view }: AnnouncedProps) {
  const isHeldBack = useIsHeldBack(text);
  useEffect(() => {
    if (text && !isHeldBack) accessibility.announce(text, isUrgent);
  }, [text, isHeldBack, isUrgent]);
  if (Platform.OS !== "web") return <View {...view} />;
  if (isHeldBack) return <View {...view} aria-live="off" />;
  return (
    <View
      // Urgent messages are read when their view is mounted.
      key={isUrgent ? "urgent" : undefined}
      {...view}
      role={isUrgent ? "alert" : "status"}
      aria-live={isUrgent ? "assertive" : "polite"}
    />
  );
}

function useIsHeldBack(text: string | undefined): boolean {
  const isListening = useWatched(audioMode.listening);
  const [released, setReleased] = useState<string>();
  if (released !== text && !(text && isListening)) setReleased(text);
  return !!text && isListening && released !== text;
}
