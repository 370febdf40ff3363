import ShieldCheck from "lucide-react-native/icons/shield-check";
import { StyleSheet, View } from "react-native";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";

const heading = { role: "heading", "aria-level": 2 } as const;

/** Explains what verified phrases are. */
export function VerifiedContentBanner() {
  return (
    <View style={styles.banner}>
      <View style={styles.texts}>
        <AppTextBoldSecondary {...heading} fontSizeMultiplier={1.1} style={styles.title}>
          {useAppText("verifiedContentBanner_title")}
        </AppTextBoldSecondary>
        <AppTextSecondary>{useAppText("verifiedContentBanner_description")}</AppTextSecondary>
      </View>
      <View {...hiddenFromScreenreadersProps}>
        <ShieldCheck width={24} height={24} color={atomColors.T90Skobeloff} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  banner: {
    flexDirection: "row",
    alignItems: "center",
    gap: 16,
    marginHorizontal: designSystemSizes.layout.gutter,
    padding: 16,
    borderRadius: 6,
    borderLeftWidth: 8,
    borderLeftColor: atomColors.T80LMRTealDark,
    backgroundColor: atomColors.T10MintCream,
  },
  texts: { flex: 1, gap: 4 },
  title: { color: atomColors.T100DeepJungle },
});
