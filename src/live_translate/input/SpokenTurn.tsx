/*
 * Shows a turn while it is being spoken: the language on top, the text or a hint in the middle,
 * and the counter below. It holds no text of its own; the recording state and the recognized words
 * come in as props. As soon as there is text, it takes the place of the hint, and the view follows
 * its end as it grows.
 */
import { useRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import type { Culture, Language } from "#/services/records";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppText } from "#/texts/appText";
import { useLanguageForRole, useTextForRole } from "../box/boxTexts";
import { InputLanguageName } from "./InputLanguageName";
import { TextCounter } from "./TextCounter";

interface SpokenTurnProps {
  language: Language;
  dialectCultureCode?: Culture;
  role: LiveTranslateRole;
  text: string;
  isRecording: boolean;
  /** Neither recording nor submitting: a press on the microphone starts again. */
  isWaiting: boolean;
}

/** Shows the recognized text while the user speaks. */
export function SpokenTurn(props: SpokenTurnProps) {
  const { language, dialectCultureCode, role, text, isRecording, isWaiting } = props;
  // Used to jump to the end whenever the content changes its height, so the latest words stay in
  // view. It isn't animated, as the text may grow again at any moment.
  const scroll = useRef<ScrollView>(null);
  const speakNow = useTextForRole("liveTranslate_speakNow", role);
  const tapMicrophone = useTextForRole("liveTranslate_tapMicrophone", role);
  const hintLanguage = useLanguageForRole("liveTranslate_speakNow", role);
  const label = useAppText("liveTranslateTextInput");
  // Recording takes precedence over waiting. In between, as during a submission, the hint is empty
  // but its area stays, so the layout doesn't jump.
  const hint = isRecording ? speakNow : isWaiting ? tapMicrophone : "";
  return (
    <View style={styles.box}>
      <InputLanguageName
        language={language}
        dialectCultureCode={dialectCultureCode}
        color={atomColors.N70DavysGray}
      />
      {text === "" ? (
        <View style={styles.hint}>
          <AppTextBoldSecondary
            language={hintLanguage}
            fontSizeMultiplier={1.4375}
            style={styles.hintText}
          >
            {hint}
          </AppTextBoldSecondary>
        </View>
      ) : (
        <ScrollView
          ref={scroll}
          style={styles.text}
          onContentSizeChange={() => scroll.current?.scrollToEnd({ animated: false })}
        >
          <AppTextSecondary
            aria-label={`${label}: ${text}`}
            language={language.languageCode}
            fontSizeMultiplier={19 / 15}
          >
            {text}
          </AppTextSecondary>
        </ScrollView>
      )}
      <TextCounter length={text.length} />
    </View>
  );
}

/**
 * `hint` and `text` both fill the free space, which keeps the counter at the bottom of the box in
 * either case.
 */
const styles = StyleSheet.create({
  box: {
    flex: 1,
    padding: 16,
    borderRadius: 16,
    backgroundColor: atomColors.N20Cultured,
    gap: 8,
  },
  hint: { flex: 1, justifyContent: "center" },
  hintText: { textAlign: "center", color: atomColors.N70DavysGray },
  text: { flex: 1 },
});
