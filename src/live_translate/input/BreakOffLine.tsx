import { Announced } from "#/design/announcements/Announced";
import { AppTextSecondary } from "#/design/text/AppText";
import { useOwnText } from "#/texts/ownTexts";
import type { BreakOff } from "../microphone/SpeechInput";

const texts = {
  left: "turnLeft",
  interrupted: "turnInterrupted",
  tooLong: "turnTooLong",
  unsure: "turnUnsure",
} as const satisfies Record<BreakOff, string>;

/** Explains why a spoken text wasn't submitted automatically. */
export function BreakOffLine({ why, color }: { why: BreakOff; color: string }) {
  const text = useOwnText(texts[why]);
  return (
    <Announced text={text} isUrgent>
      {/* Larger text would take the room of the text above. */}
      <AppTextSecondary maxFontSizeMultiplier={1.3} style={{ color }}>
        {text}
      </AppTextSecondary>
    </Announced>
  );
}
