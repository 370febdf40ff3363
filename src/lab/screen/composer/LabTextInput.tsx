/*
 * A text field whose height follows an invisible copy of its text. The copy is laid out behind the
 * input, its measured height gives the number of lines, and that sets the height of the field and
 * whether the input scrolls. Children lie behind the input, which then gives up its background and
 * its placeholder.
 */
import { type ReactNode, useState } from "react";
import { StyleSheet, View } from "react-native";
import { PlainTextInput } from "#/design/inputs/PlainTextInput";
import { AppTextSecondary } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { useAppText } from "#/texts/appText";

interface LabTextInputProps {
  value: string;
  onChangeText: (text: string) => void;
  editable: boolean;
  /** Lies behind the text. */
  children?: ReactNode;
}

/** Fewer where they are so large that they would push the buttons away. */
const mostLines = (lineHeight: number) => (lineHeight > 36 ? 2 : 4);
/**
 * Shared by the copy and the input. If they differed, the measured lines wouldn't match the
 * written ones.
 */
const FONT = 17 / 15;
/**
 * Used as the input's vertical padding and added twice to the field's height, so both must change
 * together.
 */
const INSET = 12;
/** A line break at the end begins a line too. */
const LINE_END = "\u200b";

/** Grows with its text, up to four lines. */
export function LabTextInput({ value, onChangeText, editable, children }: LabTextInputProps) {
  const { lineHeight } = useScaledFontSize(FONT);
  const placeholder = useAppText("liveTranslate_sourceTextInputPlaceholder");
  // An empty placeholder keeps it from being drawn over the children.
  const shownPlaceholder = children ? "" : placeholder;
  const [textHeight, setTextHeight] = useState(0);
  const most = mostLines(lineHeight);
  // A copy 72 high with lines of 24 gives 3 lines and a field of 96. Six lines stop at four, so
  // 120, and the input scrolls. Before the first layout the height is 0, which counts as one line.
  const lines = Math.max(1, Math.round(textHeight / lineHeight));
  return (
    <View
      onTouchStart={(event) => event.stopPropagation()}
      style={[styles.field, { height: lineHeight * Math.min(most, lines) + 2 * INSET }]}
    >
      {children && <View style={styles.behind}>{children}</View>}
      <View {...hiddenFromScreenreadersProps} style={styles.measure}>
        <AppTextSecondary
          fontSizeMultiplier={FONT}
          onLayout={({ nativeEvent }) => setTextHeight(nativeEvent.layout.height)}
          style={styles.weight}
        >
          {(value || shownPlaceholder) + LINE_END}
        </AppTextSecondary>
      </View>
      <PlainTextInput
        multiline
        autoCorrect
        aria-label="Message"
        fontSizeMultiplier={FONT}
        placeholder={shownPlaceholder}
        editable={editable}
        scrollEnabled={lines > most}
        value={value}
        onChangeText={onChangeText}
        style={[styles.input, !children && styles.opaque, lines <= most && styles.whole]}
      />
    </View>
  );
}

/**
 * The copy's distance of 16 from left and right equals the input's horizontal padding, so both
 * wrap at the same words.
 */
const styles = StyleSheet.create({
  field: { flex: 1, minHeight: 48, borderRadius: 20, overflow: "hidden" },
  behind: { ...StyleSheet.absoluteFill, pointerEvents: "none" },
  measure: { position: "absolute", left: 16, right: 16, opacity: 0, pointerEvents: "none" },
  weight: { fontWeight: atomTypography.weight.medium500 },
  input: {
    flex: 1,
    paddingHorizontal: 16,
    paddingVertical: INSET,
    borderRadius: 20,
    textAlignVertical: "center",
  },
  opaque: { backgroundColor: atomColors.N20Cultured },
  whole: { overflow: "hidden" },
});
