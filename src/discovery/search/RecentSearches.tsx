/*
 * Shows the remembered items in the same PhraseList as the search results, with a heading above
 * and a button below that clears them. The items come from the parent, while clearing goes
 * straight to the store.
 */
import { StyleSheet, View } from "react-native";
import type { PhraseListItem } from "#/content/phrasePairs";
import { PhraseList } from "#/content/phrases/PhraseList";
import { TextButton } from "#/design/buttons/TextButton";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { clearRecentSearches } from "#/state/settingsSection";
import { useAppDispatch } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";

/**
 * Defined outside the component so that PhraseList receives the same object on every render.
 */
const logInfo = { isRecentSearch: true };

/** Phrases and collections that were opened from earlier search results. */
export function RecentSearches({ items }: { items: PhraseListItem[] }) {
  return (
    <PhraseList
      phrases={items}
      specificColorTheme="area"
      extraLogInfo={logInfo}
      phraseListHeaderComponent={<Heading />}
      footerComponent={<ClearButton />}
    />
  );
}

function Heading() {
  return (
    <AppTextBoldSecondary role="heading" aria-level={2} style={styles.heading}>
      {useAppText("recent_searches")}
    </AppTextBoldSecondary>
  );
}

/**
 * There is no local state to reset. Once the cleared store leaves no items to show, ActiveSearch
 * replaces this whole list with its start page.
 */
function ClearButton() {
  const dispatch = useAppDispatch();
  const clear = useAppText("search_clearRecent");
  return (
    <View style={styles.footer}>
      <TextButton
        text={clear}
        accessibilityLabel={clear}
        onPress={() => dispatch(clearRecentSearches())}
      />
    </View>
  );
}

/**
 * The heading takes the page column's width and the layout's gutter.
 */
const styles = StyleSheet.create({
  heading: {
    ...pageColumn,
    paddingHorizontal: designSystemSizes.layout.gutter,
    paddingVertical: 8,
    color: theme.text.pale,
  },
  footer: { paddingVertical: 16 },
});
