/*
 * Lists languages with a search field and reports the one that is pressed. The props and the
 * search text go through useLanguageSections, which returns recent languages, the main list and
 * languages for live translation, or undefined when there is nothing to show. Only the main
 * section is the virtualized data of the FlashList; title, search field and recent languages are
 * its header, and the live translation languages its footer, so everything scrolls as one page.
 * Measured heights of frame and title are fed back into the layout so that focusing the search
 * field can scroll the title away.
 */
import { useNavigation } from "@react-navigation/native";
import { FlashList, type FlashListRef } from "@shopify/flash-list";
import { type ReactNode, useCallback, useDeferredValue, useMemo, useRef, useState } from "react";
import { Keyboard, StyleSheet, type TextInput, View } from "react-native";
import { useAppSelector } from "#/state/storeAccess";
import { FoundCount } from "#/design/announcements/FoundCount";
import { SearchBar } from "#/design/inputs/SearchBar";
import { ListCell } from "#/design/lists/ListCell";
import { useReadingOrder } from "#/design/lists/useReadingOrder";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { PageTitle } from "#/design/page/PageTitle";
import { usePageScroll } from "#/design/page/usePageScroll";
import { NoLanguagesFound } from "#/design/states/NoLanguagesFound";
import { RequestLanguage } from "#/design/states/RequestLanguage";
import { AppTextHeader } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { selectIsAllowedToUseLiveTranslate } from "#/live_translate/liveTranslateSection";
import type { AppNavigation } from "#/routes/params";
import type { Language } from "#/services/records";
import { DETECT_LANGUAGE_FLAG_KEY } from "#/services/remoteConfig";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import type { TargetGender } from "#/texts/TargetGender";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { DetectLanguageListButton } from "./DetectLanguageListButton";
import {
  filterBySearchTerm,
  findLanguages,
  getActiveLanguageLocale,
  getLanguageSections,
  type LanguageSection,
  type LanguageSections,
  moveToFront,
  sortByTranslatedName,
} from "./languageList";
import { LanguageRow } from "./LanguageRow";
import { LiveTranslateLanguageRow } from "./LiveTranslateLanguageRow";
import { useKeyboardSynchronizedNavigation } from "#/design/inputs/useKeyboardSynchronizedNavigation";

interface LanguageSelectorProps {
  languages?: readonly Language[];
  /** Listed but not to be chosen: only live translation knows them. */
  ltLanguages?: readonly Language[];
  /** Culture codes, most recent first. */
  recentLanguages: readonly string[];
  selectedLanguageLocale?: string;
  onLanguageSelected: (language: Language) => void;
  /** Determines which of the two names comes first. */
  type: "appLanguage" | "targetLanguage";
  title?: string;
  targetGender?: TargetGender;
  /**
   * Besides marking the row as new, this id moves its language to the front of the main list.
   */
  newLanguageIdToHighlight?: number;
  hideDownload?: boolean;
  showDetectLanguage?: boolean;
  renderLanguageStatus?: (language: Language) => ReactNode;
}

/**
 * One shared empty list. A fresh [] as default would be a new dependency on each render and make
 * the memos below run again each time.
 */
const noLanguages: readonly Language[] = [];

/** The searchable list that every language picker shows. It never changes a language itself. */
export function LanguageSelector(props: LanguageSelectorProps) {
  const {
    languages = noLanguages,
    selectedLanguageLocale,
    onLanguageSelected,
    title,
    renderLanguageStatus,
  } = props;
  const navigation = useNavigation<AppNavigation>();
  const frame = useRef<View>(null);
  useReadingOrder(frame);
  const list = useRef<FlashListRef<Language>>(null);
  const searchInput = useRef<TextInput>(null);
  const [searchText, setSearchText] = useState("");
  // Stays 0 without a title, since only the title's own layout event sets it. Both the extra room
  // in the list and the scroll on focus are then switched off.
  const [titleHeight, setTitleHeight] = useState(0);
  // Frame plus title is the least height of the content. A frame of 600 and a title of 80 give at
  // least 680, which leaves just enough to scroll by 80 and hide the title. Until the frame is
  // measured the value is 0 and no minimum is set.
  const [listHeight, setListHeight] = useState(0);
  // Decides whether the footer offers to request a language. Signed-out users get 20 more of
  // bottom padding in place of it.
  const isSignedIn = useAppSelector((state) => !!state.account.userInfo);
  // Undefined means that no section is left, in which case the footer shows the empty state. The
  // count announced for a search is then 0; without search text no count is passed at all.
  const sections = useLanguageSections(props, searchText);
  // The selected locale is first resolved against the listed languages, since rows are compared by
  // exact language code. Without a match no row is selected.
  const activeLocale = useMemo(
    () => getActiveLanguageLocale(languages, selectedLanguageLocale),
    [languages, selectedLanguageLocale],
  );
  const page = usePageScroll({ edgeToEdge: true });
  // The field isn't focused as the page opens, so the whole list is visible and the keyboard stays
  // down until the user asks for it.
  useKeyboardSynchronizedNavigation({
    navigation,
    textInputRef: searchInput,
    shouldAutoFocusOnTransition: false,
  });

  // Kept stable for the memoized rows. It changes only with onLanguageSelected, so callers do well
  // to keep that one stable too.
  const select = useCallback(
    (language: Language) => {
      // Comes before the callback, which may navigate away or open a sheet; the keyboard is then
      // already on its way out.
      Keyboard.dismiss();
      onLanguageSelected(language);
    },
    [onLanguageSelected],
  );

  // Used for both the recent section and the main list, so a language looks and acts the same in
  // each. The list gets the selection, the sign-in state and the props as extraData, because its
  // cells wouldn't otherwise know that something besides their item has changed.
  const renderRow = (language: Language) => (
    <LanguageRow
      key={language.languageCode}
      language={language}
      isSelected={!!activeLocale && language.languageCode === activeLocale}
      onPress={select}
      type={props.type}
      targetGender={props.targetGender}
      hideDownload={props.hideDownload}
      highlightReason={language.id === props.newLanguageIdToHighlight ? "new" : undefined}
      status={renderLanguageStatus?.(language)}
    />
  );

  return (
    <AppKeyboardAvoidingView>
      <View
        ref={frame}
        testID="language-picker"
        style={styles.frame}
        onLayout={({ nativeEvent }) => setListHeight(nativeEvent.layout.height)}
      >
        <FoundCount count={searchText ? (sections?.main.languages.length ?? 0) : undefined} />
        <FlashList
          {...page}
          ref={list}
          data={sections?.main.languages ?? noLanguages}
          renderItem={({ item }) => renderRow(item)}
          CellRendererComponent={ListCell}
          keyExtractor={({ id, languageCode }) => `${id} ${languageCode}`}
          extraData={[activeLocale, isSignedIn, props]}
          keyboardShouldPersistTaps="handled"
          maintainVisibleContentPosition={{ disabled: true }}
          // The title can be scrolled away even if there are only a few rows.
          contentContainerStyle={{
            ...page.contentContainerStyle,
            minHeight: listHeight ? listHeight + titleHeight : undefined,
            paddingBottom: titleHeight + (isSignedIn ? 0 : 20),
          }}
          ListHeaderComponent={
            <>
              {title ? (
                <View onLayout={({ nativeEvent }) => setTitleHeight(nativeEvent.layout.height)}>
                  <PageTitle edgeToEdge marginBottom={8}>
                    {title}
                  </PageTitle>
                </View>
              ) : null}
              <LanguageSearch
                searchText={searchText}
                setSearchText={setSearchText}
                textInputRef={searchInput}
                onFocus={() => {
                  // Scrolls by exactly the title's height, which brings the search field to the
                  // top and leaves more rows above the keyboard. Before the title is measured
                  // there is nothing to scroll by.
                  if (title && titleHeight > 0)
                    list.current?.scrollToOffset({ offset: titleHeight, animated: true });
                }}
              />
              {props.showDetectLanguage ? <DetectLanguageShortcut /> : null}
              {sections?.recent ? <Section {...sections.recent} renderRow={renderRow} /> : null}
              {sections ? <SectionTitle>{sections.main.title}</SectionTitle> : null}
            </>
          }
          ListFooterComponent={
            sections ? (
              <>
                {isSignedIn ? (
                  <View style={styles.request}>
                    <RequestLanguage />
                  </View>
                ) : null}
                <LiveTranslateSection
                  section={sections.liveTranslate}
                  renderStatus={renderLanguageStatus}
                />
              </>
            ) : (
              <NoLanguagesFound />
            )
          }
        />
      </View>
    </AppKeyboardAvoidingView>
  );
}

const SectionTitle = ({ children }: { children: string }) => (
  <View style={styles.sectionTitle}>
    <AppTextHeader>{children}</AppTextHeader>
  </View>
);

/**
 * Draws all its rows at once, without recycling, so it suits short lists. The row renderer is
 * passed in because recent languages can be chosen and live translation ones can't.
 */
function Section(props: LanguageSection & { renderRow: (language: Language) => ReactNode }) {
  return (
    <>
      <SectionTitle>{props.title}</SectionTitle>
      <View role="list" aria-label={props.title}>
        {props.languages.map(props.renderRow)}
      </View>
    </>
  );
}

interface LiveTranslateSectionProps {
  section?: LanguageSection;
  renderStatus?: (language: Language) => ReactNode;
}

/** Drawn after the rest of the long page. */
function LiveTranslateSection({ section, renderStatus }: LiveTranslateSectionProps) {
  // The initial null keeps this section out of the first render; React then renders it at lower
  // priority. While a search is typed the previous section may stay for a moment, so the main list
  // and the field aren't held up. An undefined section draws nothing.
  const shown = useDeferredValue<LanguageSection | null | undefined>(section, null);
  return shown ? (
    <Section
      {...shown}
      renderRow={(language) => (
        <LiveTranslateLanguageRow
          key={language.languageCode}
          language={language}
          disabled
          status={renderStatus?.(language)}
        />
      )}
    />
  ) : null;
}

/**
 * Builds the sections in stages, each memoized by itself: sorting and the recent lookup depend on
 * the lists alone, so typing repeats only the filtering and grouping.
 */
function useLanguageSections(
  props: LanguageSelectorProps,
  searchText: string,
): LanguageSections | undefined {
  const {
    languages = noLanguages,
    ltLanguages = noLanguages,
    recentLanguages,
    newLanguageIdToHighlight,
  } = props;
  // Affects just the wording of the main header here, not which languages are listed.
  const mayUseAll = useAppSelector(selectIsAllowedToUseLiveTranslate);
  const recentHeader = useAppText("languageSelector_recentHeader");
  const resultsHeader = useAppText("search_resultsHeader");
  const allHeader = useAppText("languageSelector_allHeader");
  const verifiedHeader = useAppText("verifiedLanguages");
  const liveTranslateHeader = useAppText("languageSelector_liveTranslateHeader");

  const sorted = useMemo(() => sortByTranslatedName(languages), [languages]);
  // Looked up in the selectable languages only, so a recent code has to be among them to give a
  // row.
  const recent = useMemo(
    () => findLanguages(languages, recentLanguages),
    [languages, recentLanguages],
  );
  return useMemo(() => {
    // Filtering keeps the work on the sorted list, and the highlighted language is moved last, so
    // that sorting can't take it from the front again.
    const visible = moveToFront(filterBySearchTerm(sorted, searchText), newLanguageIdToHighlight);
    // With 120 visible languages, users of live translation see 120 filled into the header. Others
    // get a header for verified languages without a number.
    const everythingHeader = mayUseAll
      ? fillPlaceholders(allHeader, { number: visible.length })
      : verifiedHeader;
    // The unfiltered recent languages go in together with the search text and the codes, which
    // leaves it to getLanguageSections to decide what becomes of them during a search. Any search
    // text, even a single space, switches the main label to the results header.
    return getLanguageSections({
      searchText,
      visible,
      visibleForLiveTranslate: filterBySearchTerm(ltLanguages, searchText),
      recentCodes: recentLanguages,
      recent,
      labels: {
        recent: recentHeader,
        main: searchText === "" ? everythingHeader : resultsHeader,
        liveTranslate: liveTranslateHeader,
      },
    });
  }, [
    sorted,
    ltLanguages,
    recent,
    recentLanguages,
    searchText,
    newLanguageIdToHighlight,
    mayUseAll,
    recentHeader,
    resultsHeader,
    allHeader,
    verifiedHeader,
    liveTranslateHeader,
  ]);
}

/**
 * Holds no text of its own: the value lives in the selector, which needs it for filtering.
 * Clearing is the same as setting an empty string, which brings back the full list.
 */
function LanguageSearch(props: {
  searchText: string;
  setSearchText: (text: string) => void;
  textInputRef: React.RefObject<TextInput | null>;
  onFocus: () => void;
}) {
  const placeholder = useAppText("search_languagePlaceholder");
  return (
    <SearchBar
      searchString={props.searchText}
      onInputChanged={props.setSearchText}
      onSearchClear={() => props.setSearchText("")}
      showCancel={false}
      placeholder={placeholder}
      textInputRef={props.textInputRef}
      onFocus={props.onFocus}
      testID="language-search"
    />
  );
}

/**
 * Needs both the permission for live translation and the remote flag. The flag hook runs in either
 * case, because hooks can't be called conditionally.
 */
function DetectLanguageShortcut() {
  const isAllowed = useAppSelector(selectIsAllowedToUseLiveTranslate);
  const organizationId = useAppSelector((state) => state.account.organization?.id);
  // The flag is asked for again when the organization changes, as its value may depend on it. An
  // id of 7 gives [7], and no organization gives an empty list. The memo keeps the array the same
  // between renders, so an unchanged id doesn't look like a change.
  const refetchOnChange = useMemo(
    () => (organizationId === undefined ? [] : [organizationId]),
    [organizationId],
  );
  const isOn = useFeatureFlag({ flagKey: DETECT_LANGUAGE_FLAG_KEY, refetchOnChange });
  return isAllowed && isOn ? <DetectLanguageListButton /> : null;
}

const styles = StyleSheet.create({
  frame: { flex: 1, backgroundColor: atomColors.N10White },
  sectionTitle: { paddingTop: 12 },
  request: { paddingTop: 12 },
});
