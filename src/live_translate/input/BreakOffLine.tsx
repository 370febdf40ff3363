import { AppTextSecondary } from "#/design/text/AppText";
import { useOwnText } from "#/texts/ownTexts";
import type { BreakOff } from "../microphone/SpeechInput";

const texts = {
  left: "turnLeft",
  interrupted: "turnInterrupted",
  tooLong: "turnTooLong",
  unsure: "turnUnsure",
} as const satisfies Record<BreakOff, string>;

/** Why spoken words wait to be read instead of going on by themselves. */
export function BreakOffLine({ why, color }: { why: BreakOff; color: string }) {
  return (
    <AppTextSecondary role="status" style={{ color }}>
      {useOwnText(texts[why])}
    </AppTextSecondary>
  );
}
