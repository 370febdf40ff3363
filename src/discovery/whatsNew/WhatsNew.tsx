import { useEffect, useMemo, useState } from "react";
import { StyleSheet, View } from "react-native";
import Animated from "react-native-reanimated";
import { ContentListView } from "#/content/groups/ContentListView";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { TextButton } from "#/design/buttons/TextButton";
import { AppTextBoldSecondary, SubScreenHeaderText } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { DashboardSectionHeader } from "#/library/items/DashboardSectionHeader";
import { getCardGrid } from "#/library/items/iconSize";
import type { ContentHighlight } from "#/services/records";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import {
  selectSeenContentHighlights,
  updateSeenContentHighlights,
} from "../contentHighlightSection";
import { useMissingHighlights } from "../highlights/useMissingHighlights";
import { selectContentHighlights } from "../highlights/visibleHighlights";
import { type DateGroup, groupByDate } from "./dateGroups";
import { Discover } from "./Discover";
import { FEED_TOP_PADDING, useDiscoverHeader } from "./useDiscoverHeader";
import { useHighlightFeedScroll } from "./useHighlightFeedScroll";
import { useOlderContentHighlights } from "./useOlderContentHighlights";
import { WhatsNewCard } from "./WhatsNewCard";

/** All highlights by day. Scrolling down loads older ones. */
export function WhatsNew() {
  const culture = useAppSelector(selectUserLocale);
  const highlights = useAppSelector(selectContentHighlights);
  const groups = useMemo(() => groupByDate(highlights, culture), [highlights, culture]);
  const { isNew, markOpened } = useSeenHighlights(highlights);
  const older = useOlderContentHighlights();
  const scroll = useHighlightFeedScroll(older.loadMore, older.isBusy);
  const header = useDiscoverHeader();
  const { width } = useMediaQueries();
  const newTitle = useAppText("contentHighlight_newContentTitle");
  return (
    <ContentListView
      header={<Title {...header} />}
      edgeSpacingTop={12}
      contentContainerStyle={styles.list}
      data={groups}
      keyExtractor={({ day }) => day}
      onScroll={(event) => {
        scroll.onScroll(event);
        header.onScroll(event);
      }}
      onLayout={scroll.onLayout}
      onContentSizeChange={scroll.onContentSizeChange}
      ListHeaderComponent={
        <View>
          <Discover
            buttonSize={getCardGrid(Math.min(width, pageColumn.maxWidth)).buttonSize}
            fallbackToAreas
          />
          <View onLayout={header.onSubheaderLayout} style={styles.subheader}>
            <DashboardSectionHeader text={newTitle} />
          </View>
        </View>
      }
      renderItem={({ item, index }) => (
        <DayOfNews group={item} isFirst={index === 0} isNew={isNew} onOpen={markOpened} />
      )}
      ListFooterComponent={<Footer {...older} />}
    />
  );
}

/** Highlights that are new on this visit stay marked until they are opened. On the next visit all count as seen. */
function useSeenHighlights(highlights: ContentHighlight[]) {
  const dispatch = useAppDispatch();
  const stored = useAppSelector(selectSeenContentHighlights);
  const [seen, setSeen] = useState(stored);
  useEffect(() => {
    const unseen = highlights.filter(({ id }) => !stored[id]);
    if (unseen.length === 0) return;
    const now = new Date().toString();
    const added = Object.fromEntries(unseen.map(({ id }) => [id, now]));
    dispatch(updateSeenContentHighlights({ ...stored, ...added }));
  }, [dispatch, highlights, stored]);
  return {
    isNew: ({ id }: ContentHighlight) => !seen[id],
    markOpened: ({ id }: ContentHighlight) =>
      setSeen((before) => ({ ...before, [id]: new Date().toString() })),
  };
}

type TitleProps = Pick<
  ReturnType<typeof useDiscoverHeader>,
  "showHighlightsTitle" | "discoverOpacity" | "highlightsOpacity"
>;

/** Two titles in the same place, of which one is visible. */
function Title({ showHighlightsTitle, discoverOpacity, highlightsOpacity }: TitleProps) {
  const discover = useAppText("discover");
  const newContent = useAppText("contentHighlight_newContentTitle");
  const heading = {
    role: "heading",
    "aria-level": 1,
    "aria-label": showHighlightsTitle ? newContent : discover,
  } as const;
  return (
    <View accessible {...heading} style={styles.title}>
      <Animated.View {...hiddenFromScreenreadersProps} style={discoverOpacity}>
        <SubScreenHeaderText big>{discover}</SubScreenHeaderText>
      </Animated.View>
      <Animated.View
        {...hiddenFromScreenreadersProps}
        style={[styles.secondTitle, highlightsOpacity]}
      >
        <SubScreenHeaderText big numberOfLines={1}>
          {newContent}
        </SubScreenHeaderText>
      </Animated.View>
    </View>
  );
}

interface DayOfNewsProps {
  group: DateGroup;
  isFirst: boolean;
  isNew: (highlight: ContentHighlight) => boolean;
  onOpen: (highlight: ContentHighlight) => void;
}

const dayHeading = { role: "heading", "aria-level": 3 } as const;

function DayOfNews({ group, isFirst, isNew, onOpen }: DayOfNewsProps) {
  return (
    <View style={[styles.day, { paddingTop: isFirst ? 8 : 20 }]}>
      <AppTextBoldSecondary {...dayHeading} fontSizeMultiplier={0.8} style={styles.date}>
        {group.day}
      </AppTextBoldSecondary>
      {group.highlights.map((highlight) => (
        <WhatsNewCard
          key={`CONTENT_HIGHLIGHT_${highlight.id}`}
          highlight={highlight}
          isNew={isNew(highlight)}
          onPress={onOpen}
        />
      ))}
    </View>
  );
}

type FooterProps = ReturnType<typeof useOlderContentHighlights>;

function Footer({ isLoading, hasError, retry }: FooterProps) {
  const { areMissing, fetchHighlights } = useMissingHighlights();
  const tryAgain = useAppText("tryAgain");
  return (
    <View style={styles.footer}>
      {isLoading ? (
        <ActivityIndicator size="small" color={theme.primary} />
      ) : hasError || areMissing ? (
        <TextButton
          text={tryAgain}
          accessibilityLabel={tryAgain}
          onPress={areMissing ? fetchHighlights : retry}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { paddingTop: FEED_TOP_PADDING, paddingBottom: 30 },
  title: { ...pageColumn, paddingHorizontal: designSystemSizes.layout.gutter },
  secondTitle: { position: "absolute", top: 0, left: designSystemSizes.layout.gutter, right: 0 },
  subheader: { ...pageColumn, marginTop: 32 },
  day: { ...pageColumn, paddingHorizontal: designSystemSizes.layout.gutter + 2 },
  date: { color: theme.text.pale, textTransform: "uppercase", marginBottom: 12 },
  // The same height with and without a button.
  footer: { minHeight: 48, justifyContent: "center" },
});
