import { useEffect, useState } from "react";
import { Platform, View, type ViewProps } from "react-native";
import { accessibility } from "#/platform/accessibility";
import { audioMode } from "#/platform/audioMode";
import { useWatched } from "#/platform/Watched";

interface AnnouncedProps extends ViewProps {
  /** What is read out, as it comes and whenever it changes. Undefined while there is nothing to say. */
  text: string | undefined;
  /** Something went wrong, or waits for the user: what is being read is broken off for it. */
  isUrgent?: boolean;
}

/**
 * Shows what happened by itself, and lets those hear of it who don't see it. Never into an open microphone, which
 * would take it for somebody's words: what is urgent is read once the microphone has closed, if it still stands there.
 *
 * Browsers read what changes inside a view that was there before, so one that isn't urgent stays when it is empty.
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
      // What is urgent is read as its view comes.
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
