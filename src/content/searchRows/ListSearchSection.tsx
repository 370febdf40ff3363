import { StyleSheet, View } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import type { AppTextKey } from "#/texts/AppTextKey";
import { useAppText } from "#/texts/appText";

interface ListSearchSectionProps {
  /** Matches inside the list on screen, or from elsewhere. */
  section: "current" | "outside";
  titleKey?: AppTextKey;
  empty: boolean;
  loading?: boolean;
  failed?: boolean;
}

/** The heading of a group of search results, with the state of its search. */
export function ListSearchSection(props: ListSearchSectionProps) {
  const { section, empty, loading, failed } = props;
  const ownTitle = section === "current" ? "listSearch_inThisList" : "listSearch_otherMatches";
  const title = useAppText(props.titleKey ?? ownTitle);
  const failure = useAppText("genericError_withTryAgain");
  const noMatches = useAppText("listSearch_noMatches");
  const news = failed ? failure : empty ? noMatches : undefined;
  return (
    <View style={[styles.section, section === "outside" && styles.apart]}>
      <AppTextBoldSecondary role="heading" aria-level={2} style={styles.title}>
        {title}
      </AppTextBoldSecondary>
      {loading ? (
        <View style={styles.waiting}>
          <ActivityIndicator size="small" color={theme.primary} />
        </View>
      ) : news ? (
        <Announced text={failed ? news : undefined} isUrgent={failed} style={styles.news}>
          <AppTextSecondary>{news}</AppTextSecondary>
        </Announced>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  section: {
    ...pageColumn,
    paddingTop: 8,
    paddingBottom: 8,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  apart: { paddingTop: 28 },
  title: { color: theme.text.pale },
  news: { paddingVertical: 12 },
  waiting: { alignItems: "flex-start", paddingVertical: 12 },
});
