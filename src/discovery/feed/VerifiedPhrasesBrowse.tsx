import type { RefObject } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { pageColumn } from "#/design/tokens/sizes";
import type { RootState } from "#/state/RootState";
import { useAppSelector } from "#/state/storeAccess";
import { selectRawContentEntryPointsState } from "#/texts/contentEntryPointsSection";
import { selectContentGroupsState } from "#/texts/contentGroupsSection";
import { useMissingHighlights } from "../highlights/useMissingHighlights";
import { selectLatestContentHighlights } from "../highlights/visibleHighlights";
import { RecentlyUsedPlaylists } from "../recent/RecentlyUsedPlaylists";
import { selectPopularGroups } from "./feedGroups";
import { VerifiedPhrasesLoadingSection } from "./SectionSkeleton";
import { VerifiedContentBanner } from "./VerifiedContentBanner";
import { VerifiedPhrasesCollaborations } from "./VerifiedPhrasesCollaborations";
import { VerifiedPhrasesHighlights } from "./VerifiedPhrasesHighlights";
import { VerifiedPhrasesPopularCarousel } from "./VerifiedPhrasesPopularCarousel";
import { VerifiedPhrasesSquareCardCarousel } from "./VerifiedPhrasesSquareCardCarousel";
import { VerifiedPhrasesTopSection } from "./VerifiedPhrasesTopSection";

interface VerifiedPhrasesBrowseProps {
  /** Called with the feed's scroll offset. */
  onScroll?: (offset: number) => void;
  scrollEnabled?: boolean;
  /** Blank space below the last section. */
  extraViewportHeight?: number;
  scrollViewRef?: RefObject<ScrollView | null>;
}

/** Whether content is loaded for the first time. Later the stored content is shown while newer content is fetched. */
function selectIsContentLoading(state: RootState): boolean {
  const { isDataLoading, normalizedContentGroups } = selectContentGroupsState(state);
  const hasNoGroups = isDataLoading && Object.keys(normalizedContentGroups).length === 0;
  // The feed's sections also need the entry points, or they would be empty for a moment.
  return hasNoGroups || selectRawContentEntryPointsState(state).isDataLoading;
}
const selectAreHighlightsLoading = ({ contentHighlight }: RootState): boolean =>
  contentHighlight.isFetching && contentHighlight.contentHighlights.length === 0;

/** The feed that is shown until the user searches. */
export function VerifiedPhrasesBrowse(props: VerifiedPhrasesBrowseProps) {
  const { onScroll, scrollEnabled = true, extraViewportHeight = 0, scrollViewRef } = props;
  const loading = useAppSelector(selectIsContentLoading);
  useMissingHighlights();
  return (
    <ScrollView
      ref={scrollViewRef}
      testID="verified-phrases-browse"
      scrollEnabled={scrollEnabled}
      scrollEventThrottle={16}
      keyboardShouldPersistTaps="handled"
      onScroll={({ nativeEvent }) => onScroll?.(nativeEvent.contentOffset.y)}
      contentContainerStyle={[styles.feed, { paddingBottom: 12 + extraViewportHeight }]}
    >
      <VerifiedPhrasesTopSection />
      <VerifiedPhrasesLoadingSection section="squareCards" loading={loading}>
        <VerifiedPhrasesSquareCardCarousel />
      </VerifiedPhrasesLoadingSection>
      <NewAndPopular isContentLoading={loading} />
      <VerifiedContentBanner />
      <RecentlyUsedPlaylists />
      <VerifiedPhrasesLoadingSection section="collaborations" loading={loading}>
        <VerifiedPhrasesCollaborations />
      </VerifiedPhrasesLoadingSection>
    </ScrollView>
  );
}

/** Two sections with a smaller gap between them. */
function NewAndPopular({ isContentLoading }: { isContentLoading: boolean }) {
  const areHighlightsLoading = useAppSelector(selectAreHighlightsLoading);
  const hasHighlights = useAppSelector((state) => selectLatestContentHighlights(state).length > 0);
  const hasPopular = useAppSelector((state) => selectPopularGroups(state).length > 0);
  // An empty block would leave a double gap.
  if (!isContentLoading && !areHighlightsLoading && !hasHighlights && !hasPopular) return null;
  return (
    <View style={styles.block}>
      <VerifiedPhrasesLoadingSection section="highlights" loading={areHighlightsLoading}>
        <VerifiedPhrasesHighlights />
      </VerifiedPhrasesLoadingSection>
      <VerifiedPhrasesLoadingSection section="popular" loading={isContentLoading}>
        <VerifiedPhrasesPopularCarousel />
      </VerifiedPhrasesLoadingSection>
    </View>
  );
}

const styles = StyleSheet.create({
  feed: { ...pageColumn, paddingTop: 4, gap: 28 },
  block: { gap: 16 },
});
