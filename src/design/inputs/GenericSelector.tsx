/*
 * Puts a title, a search field and the matching rows into one scroll view, on a page or in a
 * bottom sheet. The owner keeps both the search text and the filtered records: typing goes out
 * through `setSearchTerm`, and the result comes back as new `listItems`. A press on a row goes
 * straight to `onOptionSelected`, and the choice returns as `currentItem`.
 */
import { useRef, useState, type RefObject } from "react";
import { Keyboard, ScrollView, StyleSheet, View, type TextInput } from "react-native";
import { FoundCount } from "#/design/announcements/FoundCount";
import { useHeaderScroll } from "#/design/headers/headerScroll";
import { BottomSheetScrollView } from "#/design/sheets/BottomSheetScrollView";
import { NoItemsFound } from "#/design/states/NoItemsFound";
import { AppTextHeader, SubScreenHeaderText } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { GenericRow } from "./GenericRow";
import { SearchBar } from "./SearchBar";

export interface GenericSelectorProps<Item extends { id: number | string }> {
  /** Already filtered by the owner. */
  listItems: Item[];
  /**
   * Matched to the rows by `id`, so another copy of the same record still counts as selected.
   */
  currentItem?: Item;
  onOptionSelected: (item: Item) => void;
  getItemName: (item: Item) => string;
  isDisabled: (item: Item) => boolean;
  searchTerm: string;
  setSearchTerm: (searchTerm: string) => void;
  searchPlaceholder: string;
  searchResultsHeader: string;
  noItemsFoundMessage: string;
  listTitle?: string;
  searchBarRef?: RefObject<TextInput | null>;
  renderedInBottomSheet?: boolean;
}

/** A list to choose one record from, with a search field that stays at the top. */
export function GenericSelector<Item extends { id: number | string }>({
  listItems,
  currentItem,
  onOptionSelected,
  getItemName,
  isDisabled,
  searchTerm,
  setSearchTerm,
  searchPlaceholder,
  searchResultsHeader,
  noItemsFoundMessage,
  listTitle,
  searchBarRef,
  renderedInBottomSheet,
}: GenericSelectorProps<Item>) {
  const list = useRef<ScrollView>(null);
  // Stays 0 until the first layout has measured the title.
  const [titleHeight, setTitleHeight] = useState(0);
  const { onScroll } = useHeaderScroll();

  // An array, because the sticky child is chosen by its position among the scroll view's direct
  // children. The title's wrapper is there even without a title, so that the search field stays at
  // index 1.
  const content = [
    <View key="title" onLayout={({ nativeEvent }) => setTitleHeight(nativeEvent.layout.height)}>
      {listTitle ? (
        <SubScreenHeaderText big style={styles.title}>
          {listTitle}
        </SubScreenHeaderText>
      ) : null}
    </View>,
    <SearchBar
      key="search"
      textInputRef={searchBarRef}
      placeholder={searchPlaceholder}
      searchString={searchTerm}
      onInputChanged={setSearchTerm}
      onSearchClear={() => setSearchTerm("")}
      onFocus={() => {
        // Moves the title out of sight, so that the results get its room: a title 60 high means
        // scrolling to 60.
        if (listTitle) list.current?.scrollTo({ y: titleHeight, animated: true });
      }}
    />,
    listItems.length > 0 ? (
      <View key="results">
        {searchTerm ? <AppTextHeader>{searchResultsHeader}</AppTextHeader> : null}
        <View role="menu" aria-label={listTitle}>
          {listItems.map((item) => (
            <GenericRow
              key={item.id}
              item={item}
              isSelected={item.id === currentItem?.id}
              onPress={onOptionSelected}
              getItemName={getItemName}
              isDisabled={isDisabled}
            />
          ))}
        </View>
      </View>
    ) : (
      <NoItemsFound key="none" message={noItemsFoundMessage} />
    ),
  ];

  // Shared by both scroll views. Index 1 is the search field in `content`. With "handled", a tap
  // on a row selects it while the keyboard is open, where the default would spend that tap on
  // closing the keyboard.
  const scrolling = {
    stickyHeaderIndices: [1],
    keyboardShouldPersistTaps: "handled" as const,
    scrollEventThrottle: 64,
    contentContainerStyle: styles.content,
    // Tied to dragging, not to scrolling in general: the scroll that focusing starts would
    // otherwise close the keyboard again.
    onScrollBeginDrag: () => Keyboard.dismiss(),
    onScroll,
  };

  // `FoundCount` gets a number only during a search, 0 included; the full list isn't counted.
  return (
    <View style={styles.frame}>
      <FoundCount count={searchTerm ? listItems.length : undefined} />
      {renderedInBottomSheet ? (
        <BottomSheetScrollView innerRef={list} {...scrolling}>
          {content}
        </BottomSheetScrollView>
      ) : (
        <ScrollView ref={list} {...scrolling}>
          {content}
        </ScrollView>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1, backgroundColor: atomColors.N10White },
  content: { ...pageColumn, paddingBottom: 24 },
  title: { paddingHorizontal: designSystemSizes.layout.gutter },
});
