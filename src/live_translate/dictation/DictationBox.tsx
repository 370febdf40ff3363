/*
 * Shows the dictated text in a field that the user can also edit, with the language above it and a
 * counter and a clear button below. The text belongs to the parent: typing and clearing go out
 * through onChange, and the result comes back as a prop. Focus is reported through onTyping. While
 * speech arrives, the newest lines are kept in view; a ref remembers this across renders, and
 * focusing the field ends it.
 */
import X from "lucide-react-native/icons/x";
import { useEffect, useRef, useState } from "react";
import { Keyboard, StyleSheet, type TextInput, View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { keepPlace } from "#/design/inputs/keepPlace";
import { PlainTextInput } from "#/design/inputs/PlainTextInput";
import { showEnd } from "#/design/inputs/showEnd";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { keyboard } from "#/platform/keyboard";
import { isWebBuild } from "#/platform/target";
import type { Culture, Language } from "#/services/records";
import { useAppText } from "#/texts/appText";
import { InputLanguageName } from "../input/InputLanguageName";
import { LONGEST_DICTATION } from "../input/turnLength";
import { TextCounter } from "../input/TextCounter";
import type { DictationColors } from "./dictationColors";

interface DictationBoxProps {
  language: Language;
  dialectCultureCode: Culture;
  colors: DictationColors;
  scale: number;
  text: string;
  isRecording: boolean;
  /**
   * Stays true for a while after isRecording ends, until the recorder has stopped. It hides the
   * clear button and keeps the end of the text in view, while isRecording only chooses the
   * placeholder.
   */
  isListening: boolean;
  isEditable: boolean;
  onChange: (text: string) => void;
  onTyping: (isTyping: boolean) => void;
}

export function DictationBox(props: DictationBoxProps) {
  const { language, colors, scale, text, isRecording, isListening, isEditable, onChange } = props;
  const field = useRef<TextInput>(null);
  const [isFocused, setIsFocused] = useState(false);
  /** From the first recognized word until the user types, the last lines stay in view. */
  const isHeard = useRef(false);
  const placeholder = useAppText(
    isRecording ? "liveTranslate_speakNow" : "dictation_placeholderCTA",
  );
  const label = useAppText("dictation_title");
  const clearLabel = useAppText("accessibility_clearInput");
  // Focus counts as typing, even before a key is pressed. It stops the scrolling to the end, so
  // that the user can place the cursor in earlier lines. Losing focus doesn't turn the scrolling
  // on again; only listening does.
  const setTyping = (isTyping: boolean) => {
    if (isTyping) isHeard.current = false;
    setIsFocused(isTyping);
    props.onTyping(isTyping);
  };

  // Android's back key hides the keyboard, but leaves the field focused.
  useEffect(() => keyboard.subscribe({ onDidHide: () => field.current?.blur() }), []);
  useEffect(() => {
    // The mark outlives the listening, so that a last text which arrives after it still scrolls
    // into view.
    if (isListening) isHeard.current = true;
    if (isHeard.current) showEnd(field.current, text);
  }, [isListening, text]);

  return (
    <View style={[styles.box, { backgroundColor: colors.background }]}>
      <InputLanguageName
        language={language}
        dialectCultureCode={props.dialectCultureCode}
        color={colors.controls}
      />
      <View
        // A notice below makes the box smaller, which would hide the newest text.
        onLayout={() => {
          if (isHeard.current) showEnd(field.current, text);
        }}
        style={styles.middle}
      >
        <PlainTextInput
          textInputRef={field}
          multiline
          autoCorrect
          editable={isEditable}
          locale={language.languageCode}
          fontSizeMultiplier={1.2 * scale}
          aria-label={label}
          returnKeyType="done"
          submitBehavior={isWebBuild ? "newline" : "blurAndSubmit"}
          onSubmitEditing={isWebBuild ? undefined : () => Keyboard.dismiss()}
          value={text}
          onChangeText={(typed) => {
            // The second argument is how many characters are over the limit: 3 if the text is
            // three too long, 0 or less if it fits. The parent may answer onChange with a shorter
            // text than the typed one.
            keepPlace(field.current, typed.length - LONGEST_DICTATION);
            onChange(typed);
          }}
          onFocus={() => setTyping(true)}
          onBlur={() => setTyping(false)}
          style={[styles.field, { color: colors.text }]}
        />
        {text === "" && !isFocused && (
          <View style={styles.placeholder} pointerEvents="none">
            <AppTextBoldSecondary
              fontSizeMultiplier={1.4375 * scale}
              maxFontSizeMultiplier={3}
              adjustsFontSizeToFit
              minimumFontScale={0.3}
              style={[styles.centred, { color: colors.placeholder }]}
            >
              {placeholder}
            </AppTextBoldSecondary>
          </View>
        )}
      </View>
      <View style={styles.foot}>
        <TextCounter length={text.length} most={LONGEST_DICTATION} color={colors.controls} />
        {!isListening && (
          <PressableIcon
            iconWidth={24}
            pressAreaAlignment={PressAreaAlignment.Right}
            accessibilityLabel={clearLabel}
            disabled={text.trim() === ""}
            onPress={() => onChange("")}
          >
            <X
              width={24}
              height={24}
              color={text.trim() === "" ? atomColors.N60SpanishGray : colors.controls}
            />
          </PressableIcon>
        )}
      </View>
    </View>
  );
}

/**
 * The placeholder is a layer over the field instead of the input's own, so that it can be centred
 * and shrink to fit. It lets touches through to the field. The foot has a minimum height, so that
 * the row doesn't collapse to the counter when the clear button is hidden.
 */
const styles = StyleSheet.create({
  box: { flex: 1, padding: 16, borderRadius: 16, gap: 8 },
  middle: { flex: 1 },
  field: { flex: 1, padding: 0, textAlignVertical: "top", outlineWidth: 0 },
  placeholder: {
    position: "absolute",
    top: 0,
    bottom: 0,
    left: 0,
    right: 0,
    alignItems: "center",
    justifyContent: "center",
  },
  centred: { maxHeight: "100%", textAlign: "center" },
  foot: {
    minHeight: MIN_PRESSABLE_SIZE,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
  },
});
