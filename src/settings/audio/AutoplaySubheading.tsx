import { StyleSheet } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";

export function AutoplaySubheading() {
  return (
    <AppTextBoldSecondary style={styles.text}>
      {useAppText("settings_autoplayAudio")}
    </AppTextBoldSecondary>
  );
}

const styles = StyleSheet.create({
  text: { marginTop: 12, marginBottom: 8, marginHorizontal: designSystemSizes.layout.gutter },
});
