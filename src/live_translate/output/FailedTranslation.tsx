import { StyleSheet, View } from "react-native";
import { TextButton } from "#/design/buttons/TextButton";
import { AppTextSecondary } from "#/design/text/AppText";
import { useAppText } from "#/texts/appText";

interface FailedTranslationProps {
  /** False where no machine translates between the two languages. */
  canTryAgain: boolean;
  onTryAgain: () => void;
}

/** Says why there is no translation, and what helps. */
export function FailedTranslation({ canTryAgain, onTryAgain }: FailedTranslationProps) {
  const failed = useAppText("liveTranslate_machineTranslationFailed");
  const missing = useAppText("liveTranslate_missingLanguagePopupBody");
  const tryAgain = useAppText("tryAgain");
  return (
    <View role="alert" style={styles.message}>
      <AppTextSecondary fontSizeMultiplier={17 / 15} style={styles.text}>
        {canTryAgain ? failed : missing}
      </AppTextSecondary>
      {canTryAgain ? <TextButton text={tryAgain} onPress={onTryAgain} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  message: { alignItems: "center" },
  text: { textAlign: "center" },
});
