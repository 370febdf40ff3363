import { StyleSheet, View } from "react-native";
import { TalkPicture } from "#/design/pictures/TalkPicture";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { useAppText } from "#/texts/appText";

export function NoInterpreterServices() {
  const fontSizeMultiplier = 19 / (useMediaQueries().isTablet ? 18 : 15);
  return (
    <View style={styles.empty}>
      <TalkPicture width={270} height={180} />
      <AppTextBoldSecondary fontSizeMultiplier={fontSizeMultiplier} style={styles.centred}>
        {useAppText("interpreterService_emptyStateHeader")}
      </AppTextBoldSecondary>
      <AppTextSecondary
        fontSizeMultiplier={fontSizeMultiplier}
        style={[styles.centred, styles.pale]}
      >
        {useAppText("interpreterService_emptyStateDescription_v2")}
      </AppTextSecondary>
    </View>
  );
}

const styles = StyleSheet.create({
  empty: { flexGrow: 1, alignItems: "center", justifyContent: "center", gap: 12 },
  centred: { textAlign: "center", maxWidth: 480 },
  pale: { color: atomColors.N70DavysGray },
});
