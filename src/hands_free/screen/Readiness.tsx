import { StyleSheet, View } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { useLanguageForRole, useTextForRole } from "#/live_translate/box/boxTexts";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { Appearing } from "./Appearing";

const { Driver, Responder } = LiveTranslateRole;

/** Asks both sides to speak, each in their language. Shown only while the microphone is open. */
export function Readiness() {
  return (
    <Appearing ms={200}>
      <View style={styles.block}>
        <SpeakNow role={Driver} />
        <View style={styles.rule} />
        <SpeakNow role={Responder} />
      </View>
    </Appearing>
  );
}

function SpeakNow({ role }: { role: LiveTranslateRole }) {
  const text = useTextForRole("liveTranslate_speakNow", role);
  const language = useLanguageForRole("liveTranslate_speakNow", role);
  return (
    <AppTextBoldSecondary
      language={language}
      fontSizeMultiplier={32 / 15}
      maxFontSizeMultiplier={32 / 15}
      style={styles.text}
    >
      {text}
    </AppTextBoldSecondary>
  );
}

const styles = StyleSheet.create({
  block: { flex: 1, alignItems: "center", justifyContent: "center", paddingVertical: 24 },
  rule: {
    width: 68,
    height: 1,
    marginVertical: 8,
    backgroundColor: atomColors.N40LightGray,
  },
  text: { textAlign: "center", color: atomColors.N70DavysGray },
});
