import { PhraseList } from "#/content/phrases/PhraseList";
import type { PhraseListProps } from "#/content/phrases/PhraseListProps";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { SubScreenHeaderText } from "#/design/text/AppText";
import { colorThemes } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { useAppText } from "#/texts/appText";
import { ContentListHeader, type ContentListHeaderProps } from "./ContentListHeader";
import type { useInListSearch } from "./useInListSearch";

type InListSearch = ReturnType<typeof useInListSearch>;

interface SearchablePhraseListProps extends Omit<
  PhraseListProps,
  "isSearchActive" | "searchResults" | "phraseListHeaderComponent"
> {
  specificColorTheme: "area" | "playlist";
  search: InListSearch;
  header: Omit<
    ContentListHeaderProps,
    keyof InListSearch["headerProps"] | "colorTheme" | "searchPlaceholder"
  >;
}

/** A screen that is one list of phrases, with its coloured header and the search in it. */
export function SearchablePhraseList({
  search,
  header,
  extraLogInfo,
  ...list
}: SearchablePhraseListProps) {
  const { title } = header;
  return (
    <AppKeyboardAvoidingView>
      <PhraseList
        {...list}
        searchResults={search.searchResults}
        isSearchActive={search.isSearchActive}
        extraLogInfo={{ ...extraLogInfo, searchQuery: search.loggedQuery }}
        phraseListHeaderComponent={
          <ContentListHeader
            {...header}
            {...search.headerProps}
            colorTheme={colorThemes[list.specificColorTheme]}
            searchPlaceholder={useAppText("search")}
            title={
              typeof title === "string" ? (
                <SubScreenHeaderText big style={{ color: atomColors.N10White }}>
                  {title}
                </SubScreenHeaderText>
              ) : (
                title
              )
            }
          />
        }
      />
    </AppKeyboardAvoidingView>
  );
}
