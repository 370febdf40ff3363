/*
 * Lets the user type or correct a turn, in a field whose value is held by the parent. Each change
 * goes up through `onChange` and comes back as `text`, possibly cut to the limit. One button
 * changes its purpose with the content: it switches to speech while the field is empty and clears
 * it otherwise. The turn is submitted by the round button, by the keyboard's done key on devices,
 * or by a key combination in browsers.
 */
import ArrowRight from "lucide-react-native/icons/arrow-right";
import Mic from "lucide-react-native/icons/mic";
import X from "lucide-react-native/icons/x";
import { type RefObject, useEffect, useEffectEvent } from "react";
import { Pressable, StyleSheet, type TextInput, View } from "react-native";
import { buttonStyles } from "#/design/buttons/buttonStyles";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { RoundButton } from "#/design/buttons/RoundButton";
import { keepPlace } from "#/design/inputs/keepPlace";
import { PlainTextInput } from "#/design/inputs/PlainTextInput";
import { showEnd } from "#/design/inputs/showEnd";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { isWebBuild, target } from "#/platform/target";
import type { Culture, Language } from "#/services/records";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppText } from "#/texts/appText";
import { useBoxHint } from "../box/boxTexts";
import type { BreakOff } from "../microphone/SpeechInput";
import { BreakOffLine } from "./BreakOffLine";
import { InputLanguageName } from "./InputLanguageName";
import { TextCounter } from "./TextCounter";
import { LONGEST_TURN } from "./turnLength";

interface KeyPress {
  nativeEvent: { key: string; metaKey?: boolean; ctrlKey?: boolean };
  preventDefault?: () => void;
}

/** In browsers the return key adds a line, and with Ctrl or Cmd it submits. */
function handleWebSubmitShortcut(event: KeyPress, submit: () => void): void {
  const { key, metaKey, ctrlKey } = event.nativeEvent;
  // Ctrl+Enter and Cmd+Enter get past this line. Enter alone returns here, and the browser adds
  // its line as usual.
  if (!isWebBuild || !(key === "Enter" || key === "Return") || !(metaKey || ctrlKey)) return;
  // Keeps the browser from adding a line to the text that is being submitted.
  event.preventDefault?.();
  submit();
}

interface TypedTurnProps {
  language: Language;
  dialectCultureCode?: Culture;
  role: LiveTranslateRole;
  /**
   * Created by the parent, which also needs the field for leaving in step with the keyboard.
   */
  fieldRef: RefObject<TextInput | null>;
  text: string;
  /** Why a spoken text wasn't submitted automatically. */
  brokenOff?: BreakOff;
  /**
   * Gets the text as typed, which may exceed the limit; cutting it is up to the parent.
   */
  onChange: (text: string) => void;
  /**
   * May be called with blank text, since the keyboard ways don't check for it as the round button
   * does.
   */
  onSubmit: () => void;
  /** Missing if the language has no speech recognition. */
  onSpeak?: () => void;
}

export function TypedTurn(props: TypedTurnProps) {
  const { language, dialectCultureCode, role, fieldRef, text, onChange, onSubmit, onSpeak } = props;
  const label = useAppText("liveTranslateTextInput");
  // Spaces count as content here, though not for submitting: a field with three spaces can be
  // cleared, but its submit button is disabled.
  const isEmpty = text === "";
  const Glyph = isEmpty ? Mic : X;
  // Locks the small button only when there is neither text to clear nor a way to speak.
  const isLocked = isEmpty && !onSpeak;
  // Browsers put the cursor of a filled field before its text.
  const goToEnd = useEffectEvent(() => showEnd(fieldRef.current, text));
  // Runs once, after mounting. Doing it on later changes would pull the cursor away from where the
  // user is editing.
  useEffect(() => goToEnd(), []);
  // Some hooks are called within this JSX, for the placeholder and the labels. They have to run on
  // each render, so no early return may come before it, and those elements can't be made
  // conditional.
  return (
    <>
      <Pressable
        // Screen readers use the field itself.
        accessible={false}
        tabIndex={-1}
        style={styles.box}
        onPress={() => fieldRef.current?.focus()}
      >
        <InputLanguageName
          language={language}
          dialectCultureCode={dialectCultureCode}
          color={atomColors.N70DavysGray}
        />
        <PlainTextInput
          textInputRef={fieldRef}
          multiline
          autoCorrect
          autoFocus={target !== "ios"}
          fontSizeMultiplier={19 / 15}
          locale={language.languageCode}
          aria-label={label}
          placeholder={useBoxHint(role, language).text}
          returnKeyType="done"
          submitBehavior={isWebBuild ? "newline" : "blurAndSubmit"}
          value={text}
          onChangeText={(typed) => {
            // Passes on how far the typed text exceeds the limit: 3 if it is three characters too
            // long, 0 or less if it fits. It comes before `onChange`, which may lead to a shorter
            // value in the field.
            keepPlace(fieldRef.current, typed.length - LONGEST_TURN);
            onChange(typed);
          }}
          onSubmitEditing={isWebBuild ? undefined : onSubmit}
          onKeyPress={(event) => handleWebSubmitShortcut(event as KeyPress, onSubmit)}
          style={[styles.field, isEmpty && styles.inviting]}
        />
        {props.brokenOff && <BreakOffLine why={props.brokenOff} color={atomColors.N90EerieBlack} />}
        <View style={styles.foot}>
          <TextCounter length={text.length} />
          <PressableIcon
            iconWidth={24}
            pressAreaAlignment={PressAreaAlignment.Right}
            accessibilityLabel={useAppText(
              isEmpty ? "liveTranslate_tapMicrophone" : "accessibility_clearInput",
            )}
            disabled={isLocked}
            onPress={isEmpty ? onSpeak : () => onChange("")}
          >
            <Glyph
              width={24}
              height={24}
              color={isLocked ? atomColors.N50Silver : atomColors.T80LMRTealDark}
            />
          </PressableIcon>
        </View>
      </Pressable>
      <View style={styles.submit}>
        <RoundButton
          icon={ArrowRight}
          iconSize={28}
          buttonSize={64}
          buttonColors={buttonStyles.callToAction.primary.standard}
          testID="live-translate-submit"
          accessibilityLabel={useAppText("accessibility_next")}
          disabled={text.trim() === ""}
          onPress={onSubmit}
        />
      </View>
    </>
  );
}

/**
 * `inviting` applies while the field is empty, so it makes the placeholder heavy and leaves typed
 * text in its normal weight.
 */
const styles = StyleSheet.create({
  box: {
    flex: 1,
    padding: 16,
    borderRadius: 16,
    backgroundColor: atomColors.N20Cultured,
    gap: 8,
  },
  field: { flex: 1, padding: 0, textAlignVertical: "top", outlineWidth: 0 },
  inviting: { fontWeight: atomTypography.weight.heavy800 },
  foot: { flexDirection: "row", alignItems: "center", justifyContent: "space-between" },
  submit: { alignItems: "center", justifyContent: "center", paddingTop: 16 },
});
