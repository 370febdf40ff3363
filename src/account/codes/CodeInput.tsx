import { createRef, useState } from "react";
import { StyleSheet, type TextInput, View } from "react-native";
import { PlainTextInput } from "#/design/inputs/PlainTextInput";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { useAppText } from "#/texts/appText";
import { changeCell, CODE_LENGTH, readCode, replaceCell } from "./codeCells";

interface CodeInputProps {
  codeLength?: number;
  /** Gets an empty text while a digit is missing. */
  onCodeChange: (code: string) => void;
  verifyCode: () => void;
}

/** A row of cells that hold a digit each. */
export function CodeInput({ codeLength = CODE_LENGTH, onCodeChange, verifyCode }: CodeInputProps) {
  const [cells, setCells] = useState<string[]>(() => Array<string>(codeLength).fill(""));
  const [inputs] = useState(() => Array.from({ length: codeLength }, () => createRef<TextInput>()));
  const [focused, setFocused] = useState<number>();
  const label = useAppText("verifyEmail");
  const { lineHeight, textScaleMultiplier } = useScaledFontSize(
    atomTypography.sizeMultipliers.textInput,
  );
  const margin = (2 * 16) / Math.sqrt(textScaleMultiplier);
  const size = { height: lineHeight + margin, width: 10 * textScaleMultiplier + margin };

  const focus = (index: number) => inputs[index]?.current?.focus();
  const update = (next: string[]) => {
    setCells(next);
    onCodeChange(readCode(next));
  };

  const change = (index: number, text: string) => {
    const changed = changeCell(cells, index, text);
    if (!changed) return;
    update(changed.cells);
    if (changed.focus !== undefined) focus(changed.focus);
  };

  const erase = (index: number) => {
    const place = cells[index] === "" ? index - 1 : index;
    if (place < 0) return;
    if (place !== index) focus(place);
    update(replaceCell(cells, place, ""));
  };

  const submit = (index: number) => {
    if (cells[index] === "") return;
    if (index < codeLength - 1) {
      focus(index + 1);
      return;
    }
    verifyCode();
    inputs[index]?.current?.blur();
  };

  return (
    <View style={styles.row} role="group" aria-label={label}>
      {cells.map((digit, index) => (
        <PlainTextInput
          // The cells never change places.
          // oxlint-disable-next-line react/no-array-index-key
          key={index}
          textInputRef={inputs[index]}
          // The focused cell is empty and shows its digit as a placeholder, so that typing the same digit again
          // counts, too.
          value={focused === index ? "" : digit}
          placeholder={focused === index ? digit : undefined}
          placeholderTextColor={atomColors.N100Black}
          aria-label={`${label}, ${index + 1}/${codeLength}`}
          autoFocus={index === 0}
          inputMode="numeric"
          autoComplete="one-time-code"
          returnKeyType={index < codeLength - 1 ? "next" : "go"}
          submitBehavior="submit"
          onChangeText={(text) => change(index, text)}
          onKeyPress={({ nativeEvent }) => {
            if (nativeEvent.key === "Backspace") erase(index);
          }}
          onSubmitEditing={() => submit(index)}
          onFocus={() => setFocused(index)}
          onBlur={() => setFocused((now) => (now === index ? undefined : now))}
          style={[styles.cell, size, focused === index && styles.focused]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", justifyContent: "center", gap: 12 },
  cell: {
    // Narrow phones.
    flexShrink: 1,
    minWidth: 0,
    padding: 0,
    textAlign: "center",
    borderWidth: 1,
    borderRadius: 5,
    borderColor: atomColors.N50Silver,
  },
  focused: { boxShadow: `0 0 0 3px ${atomColors.T20LightCyan}` },
});
