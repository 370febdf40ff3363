/*
 * Turns phrases or search results into rows, draws them in a FlashList and holds which phrase is
 * open. Rows get their shared data and callbacks through PhraseListContext rather than props, so
 * the channel has to keep its identity while nothing in it changes. A press comes back through the
 * events to onToggle, which changes OpenPhrase and has the steady rows hold the place on screen.
 * When the phrases or the search change, effects close the open phrase and return to the top.
 */
import { useNavigation } from "@react-navigation/native";
import { FlashList, type FlashListRef } from "@shopify/flash-list";
import {
  type ReactElement,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useMemo,
  useRef,
  useState,
} from "react";
import { Keyboard, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { FoundCount } from "#/design/announcements/FoundCount";
import { useHeaderScroll } from "#/design/headers/headerScroll";
import { ListCell } from "#/design/lists/ListCell";
import { useReadingOrder } from "#/design/lists/useReadingOrder";
import { LoadingScreen } from "#/design/states/LoadingScreen";
import { PhraseInitialEmptyState } from "#/design/states/PhraseInitialEmptyState";
import { atomColors } from "#/design/tokens/atomColors";
import { accessibility } from "#/platform/accessibility";
import { keyboard } from "#/platform/keyboard";
import { target } from "#/platform/target";
import type { AppNavigation } from "#/routes/params";
import { useIsInFront } from "#/routes/useIsInFront";
import { useAppText } from "#/texts/appText";
import { useArePhrasesAwaited } from "#/texts/awaitedPhrases";
import { sameData } from "#/texts/sameData";
import { useWatched } from "#/platform/Watched";
import type { PhraseListItem } from "../phrasePairs";
import { NO_PHRASE, OpenPhrase } from "./OpenPhrase";
import { PhraseListContext } from "./PhraseListContext";
import type { PhraseListProps } from "./PhraseListProps";
import { PhraseListRow } from "./PhraseListRow";
import {
  buildPhraseListRows,
  findPhraseRow,
  getRowKey,
  getRowKind,
  isPhrase,
} from "./phraseListRows";
import { ScrolledLine } from "./ScrolledLine";
import { usePhraseListEvents } from "./usePhraseListEvents";
import { useSteadyRows } from "./useSteadyRows";
import { useUnderstandPhrases } from "./useUnderstandPhrases";

/** How far beyond its edges a list is drawn. More for fast scrolling, less in a search, which redraws it at each letter. */
const drawDistance = { browse: target === "web" ? 500 : 250, search: 200 };

/**
 * Kept outside the component, as is noIds below: a fresh empty value at each render would count as
 * a change in the memos that depend on it.
 */
const noRows = { rows: [] as PhraseListItem[], outsideIds: new Set<number>() };
const noIds: readonly number[] = [];
/**
 * Defined once, so that FlashList gets the same function at each render of the list.
 */
const renderRow = ({ item, index }: { item: PhraseListItem; index: number }) => (
  <PhraseListRow item={item} index={index} />
);

/** The list through which every screen shows phrases. One phrase is open at a time. */
export function PhraseList(props: PhraseListProps) {
  const { phrases, isSearchActive = false, searchResults, extraLogInfo, addToPlaylistId } = props;
  const { newPhraseIds = noIds, specificColorTheme, isTutorial = false, footerComponent } = props;
  const navigation = useNavigation<AppNavigation>();
  const { bottom } = useSafeAreaInsets();
  const frame = useRef<View>(null);
  useReadingOrder(frame);
  const list = useRef<FlashListRef<PhraseListItem>>(null);
  const steady = useSteadyRows(list);
  const header = useHeaderScroll();
  const [isScrolled, setIsScrolled] = useState(false);

  // A query of blanks alone is trimmed to nothing and counts as not yet entered, as does missing
  // log info.
  const isInitialEmpty = isSearchActive && !extraLogInfo?.searchQuery?.trim();
  // Compared with undefined rather than tested for truth, so that an id of 0 would count too.
  const isAdding = addToPlaylistId !== undefined;
  // Until the patient's phrases are there, verified phrases would look like machine translations.
  const isWaiting = useArePhrasesAwaited() && !isAdding;
  // Either case empties the rows, which brings up the list's empty component. There the start of a
  // search takes precedence over waiting.
  const isEmpty = isInitialEmpty || isWaiting;
  const { rows, outsideIds } = useMemo(
    () => (isEmpty ? noRows : buildPhraseListRows(phrases, searchResults, isAdding)),
    [isEmpty, phrases, searchResults, isAdding],
  );

  // The initializer runs once, so the same object serves the list for as long as it is mounted.
  // Its value changes inside it, without a new object in the channel.
  const [openPhrase] = useState(() => new OpenPhrase());
  const openId = useWatched(openPhrase);
  const events = usePhraseListEvents({
    props,
    list: { rows, outsideIds, logInfo: extraLogInfo, navigation },
    openId,
    // The row is handed to steady before the press changes its height, and shown only afterwards.
    // As a press can also close a phrase, get() is asked again: only a phrase that is now open is
    // brought into view. A negative row means that the phrase isn't among the rows, so there is
    // nothing to show.
    onToggle: (labelId) => {
      const row = findPhraseRow(rows, labelId);
      steady.keepRow(row);
      openPhrase.press(labelId);
      if (row >= 0 && openPhrase.get() === labelId) steady.showRow(row);
    },
  });

  // An effect event sees the latest values without being a dependency of the effects that call it.
  // The kept row is forgotten before the jump to the top, as it belongs to the old content.
  const startAfresh = useEffectEvent(() => {
    steady.forget();
    openPhrase.set(NO_PHRASE);
    list.current?.scrollToOffset({ offset: 0, animated: false });
    setIsScrolled(false);
  });
  const isInFront = useIsInFront();
  const readAfresh = useEffectEvent(() => {
    // Doesn't take the focus from a field in which the user types.
    if (!keyboard.isVisible() && isInFront()) accessibility.readFrom(frame.current);
  });
  // Starts with the first phrases, so the effect finds no difference on mount and neither scrolls
  // nor moves the reading position.
  const shownPhrases = useRef(phrases);
  useEffect(() => {
    // A new list with the same phrases doesn't close the open one. The survey's row doesn't count.
    const isSame = sameData(withoutSurvey(shownPhrases.current), withoutSurvey(phrases));
    // Updated even if the data is the same, so that the next comparison is with the latest array.
    shownPhrases.current = phrases;
    if (isSame) return;
    // Reading starts again only after the list has been reset, and only for new phrases: a changed
    // search resets the list without moving the screen reader.
    startAfresh();
    readAfresh();
  }, [phrases]);
  // Counts only along with search results. In a search without them, typing changes no query here,
  // and a reset comes only from changed phrases.
  const query = searchResults && extraLogInfo?.searchQuery;
  // Holds the values of the last run. On mount they equal the current ones, so the first run
  // resets nothing.
  const firstSearch = useRef({ isSearchActive, query });
  useEffect(() => {
    const before = firstSearch.current;
    firstSearch.current = { isSearchActive, query };
    if (before.isSearchActive !== isSearchActive || before.query !== query) startAfresh();
  }, [isSearchActive, query]);

  const understandPhrases = useUnderstandPhrases();
  // Only whether there is a footer goes into the channel. The element itself may be new at each
  // render and would then renew the channel for all rows.
  const hasFooter = !!footerComponent;
  // React renders every reader of a context again when its value changes identity, even inside a
  // memoized row. Anything added here must therefore also be a dependency, and be stable between
  // renders.
  const channel = useMemo(
    () => ({
      openPhrase,
      events,
      newPhraseIds: new Set(newPhraseIds),
      understandPhrases,
      specificColorTheme,
      isTutorial,
      hasFooter,
      addToPlaylistId,
    }),
    [
      openPhrase,
      events,
      newPhraseIds,
      understandPhrases,
      specificColorTheme,
      isTutorial,
      hasFooter,
      addToPlaylistId,
    ],
  );

  // During a search it stands above the list and stays in place while the results scroll;
  // otherwise it is the list's own header and scrolls away with the rows.
  const listHeader = drawHeader(props.phraseListHeaderComponent);
  // The count is left undefined while the search is still running, and afterwards covers phrases
  // only, not sections or surveys.
  return (
    <PhraseListContext value={channel}>
      <View ref={frame} style={styles.frame}>
        {searchResults ? (
          <FoundCount
            count={searchResults.isSearching ? undefined : rows.filter(isPhrase).length}
          />
        ) : null}
        {isSearchActive ? (
          <>
            {listHeader}
            <ScrolledLine isShown={isScrolled} />
          </>
        ) : null}
        <FlashList
          // Android mixes up the rows of a list that gains or loses its header.
          key={target === "android" && isSearchActive ? "search" : "browse"}
          ref={list}
          data={rows}
          renderItem={renderRow}
          CellRendererComponent={ListCell}
          keyExtractor={getRowKey}
          // With a type of its own, the open phrase stays mounted and keeps playing when it is scrolled out of sight.
          getItemType={(item) => (isOpen(item, openPhrase) ? "open" : getRowKind(item))}
          keyboardShouldPersistTaps="handled"
          onTouchStart={Keyboard.dismiss}
          drawDistance={isSearchActive ? drawDistance.search : drawDistance.browse}
          maintainVisibleContentPosition={{ disabled: true }}
          onCommitLayoutEffect={steady.onCommitLayoutEffect}
          scrollEventThrottle={isSearchActive ? 16 : 64}
          onScroll={(event) => {
            header.onScroll(event);
            steady.keepFirstRow();
            // React skips the render when the boolean stays the same, so only leaving or reaching
            // the top costs one.
            setIsScrolled(event.nativeEvent.contentOffset.y > 0);
          }}
          onViewableItemsChanged={events.onVisibleRowsChanged}
          contentContainerStyle={{ paddingBottom: bottom }}
          ListHeaderComponent={isSearchActive ? null : listHeader}
          ListFooterComponent={isSearchActive ? null : footerComponent}
          ListEmptyComponent={
            isInitialEmpty ? <StartOfSearch /> : isWaiting ? <Waiting /> : props.listEmptyComponent
          }
        />
      </View>
    </PhraseListContext>
  );
}

/**
 * The survey's row is recognised by its key, whatever the value.
 */
const withoutSurvey = (items: PhraseListItem[]) =>
  items.filter((item) => !("searchSurvey" in item));

/**
 * Other kinds of items may have no sourceTranslation, so isPhrase must be tested first. The id is
 * read from the object at the time of the call, not from a render.
 */
const isOpen = (item: PhraseListItem, openPhrase: OpenPhrase): boolean =>
  isPhrase(item) && item.sourceTranslation.id === openPhrase.get();

/**
 * Accepts both forms that the prop allows: a component is rendered as an element of its own, which
 * keeps its hooks apart from the list's, and a finished element is passed on. A missing one
 * becomes null.
 */
function drawHeader(Header: PhraseListProps["phraseListHeaderComponent"]): ReactElement | null {
  return typeof Header === "function" ? <Header /> : (Header ?? null);
}

/**
 * A component of its own, so that its texts are looked up only while it is shown.
 */
function StartOfSearch(): ReactNode {
  return (
    <PhraseInitialEmptyState
      headerText={useAppText("listSearch_findPhrases")}
      text={useAppText("listSearch_searchForKeywordsAndPhrases")}
    />
  );
}

const Waiting = () => (
  <View style={styles.waiting}>
    <LoadingScreen />
  </View>
);

const styles = StyleSheet.create({
  frame: { flex: 1, backgroundColor: atomColors.N10White },
  waiting: { paddingVertical: 40 },
});
