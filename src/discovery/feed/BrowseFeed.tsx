/*
 * Lists the content groups to discover from the store as rows that scroll, and reports the
 * vertical offset to its owner. The owner can also lock the scrolling, hold the ref and add space
 * at the end.
 */
import type { RefObject } from "react";
import { ScrollView } from "react-native";
import { ContentGroupListRow } from "#/content/groups/ContentGroupListRow";
import { useAppSelector } from "#/state/storeAccess";
import { selectDiscoverContentGroups } from "#/texts/contentEntryPointsSection";

export interface BrowseFeedProps {
  /** Told how far the feed is scrolled. */
  onScroll?: (offset: number) => void;
  scrollEnabled?: boolean;
  /** Blank space below the last section. */
  extraViewportHeight?: number;
  scrollViewRef?: RefObject<ScrollView | null>;
}

/** What there is to discover before anything is searched for. */
export function BrowseFeed(props: BrowseFeedProps) {
  // An extra height of 300 makes the bottom padding 312. Taps that a row handles count even while
  // the keyboard is open, instead of only closing it.
  const { onScroll, scrollEnabled = true, extraViewportHeight = 0, scrollViewRef } = props;
  const groups = useAppSelector(selectDiscoverContentGroups);
  return (
    <ScrollView
      ref={scrollViewRef}
      testID="verified-phrases-browse"
      scrollEnabled={scrollEnabled}
      scrollEventThrottle={16}
      keyboardShouldPersistTaps="handled"
      onScroll={({ nativeEvent }) => onScroll?.(nativeEvent.contentOffset.y)}
      contentContainerStyle={{ paddingTop: 4, paddingBottom: 12 + extraViewportHeight }}
    >
      {groups.map((group) => (
        <ContentGroupListRow key={group.id} contentGroup={group} />
      ))}
    </ScrollView>
  );
}
