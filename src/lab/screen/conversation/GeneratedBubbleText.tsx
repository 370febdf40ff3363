import { useState } from "react";
import Animated from "react-native-reanimated";
import { AppTextSecondary } from "#/design/text/AppText";
import { getColorWithOpacity } from "#/design/tokens/getColorWithOpacity";
import { bubbleText } from "#/live_translate/look/SpeechBubble";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { settledLength } from "./settledLength";

interface GeneratedBubbleTextProps {
  text: string;
  textScale: number;
  translation?: boolean;
  language?: string;
}

/** Words that machines write and write again: only what is new comes in softly. */
export function GeneratedBubbleText(props: GeneratedBubbleTextProps) {
  const { text, textScale, translation = false, language } = props;
  const isStill = useAppSelector(selectAccessibilityReduceMotion);
  const [shown, setShown] = useState({ text, settled: 0 });
  if (shown.text !== text) setShown({ text, settled: settledLength(shown.text, text) });
  const settled = isStill ? text.length : shown.settled;
  return (
    <AppTextSecondary
      language={language}
      fontSizeMultiplier={bubbleText.size * textScale}
      maxFontSizeMultiplier={bubbleText.largest * textScale}
      style={translation ? bubbleText.translation : bubbleText.source}
    >
      {text.slice(0, settled)}
      {settled < text.length && (
        // Another key for every text: each begins its way anew.
        <Animated.Text key={text} style={translation ? translationComing : sourceComing}>
          {text.slice(settled)}
        </Animated.Text>
      )}
    </AppTextSecondary>
  );
}

/** By colour: phones know no opacity for a part of a text. */
const coming = (color: string) =>
  ({
    color,
    animationName: { from: { color: getColorWithOpacity(color, 0.35) }, to: { color } },
    animationDuration: 180,
    animationTimingFunction: "ease-out",
  }) as object;
const sourceComing = coming(bubbleText.source.color);
const translationComing = coming(bubbleText.translation.color);
