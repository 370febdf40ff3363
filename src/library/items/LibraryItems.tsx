import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { runWhenKeyboardIsHidden } from "#/content/groups/runWhenKeyboardIsHidden";
import { NoPhrasesFound } from "#/design/states/NoPhrasesFound";
import { useLibraryDisplayMode } from "../frame/displayMode";
import { SortableCards } from "../sorting/SortableCards";
import { SortableLibraryRows } from "../sorting/SortableLibraryRows";
import { useCardGrid } from "./iconSize";
import { LibraryCard } from "./LibraryCard";
import type { LibraryListItem } from "./LibraryListItem";
import { LibraryRowItem } from "./LibraryRowItem";

interface LibraryItemsProps {
  items: LibraryListItem[];
  /** Shows what has it in its name, in rows. */
  searchQuery?: string;
  buttonSize: number;
  /** What rows call their kind. */
  typeLabel?: string;
  onOpen: (item: LibraryListItem) => void;
  onOpenActions: (item: LibraryListItem) => void;
  /** The lists are being put in order. */
  sorting?: boolean;
  /** The order is on its way to the backend. */
  saving?: boolean;
  onReorder?: (items: LibraryListItem[]) => void;
  onFinishSorting?: () => void;
  /** Follows the items, except in a search. */
  children?: ReactNode;
}

const getTitle = ({ title }: LibraryListItem) => title;

/** The lists of one section. */
export function LibraryItems(props: LibraryItemsProps) {
  const { items, searchQuery, buttonSize, onOpen, onOpenActions, children } = props;
  const displayMode = useLibraryDisplayMode();
  const { columns } = useCardGrid();
  if (searchQuery !== undefined) return <FoundItems {...props} searchQuery={searchQuery} />;
  const { sorting = false, saving, onReorder, onFinishSorting } = props;
  const shared = { onOpen, onOpenActions, typeLabel: props.typeLabel };
  if (sorting && onReorder) {
    const order = { items, disabled: saving, onReorder };
    return displayMode === "cards" ? (
      <SortableCards
        {...order}
        key={buttonSize}
        buttonSize={buttonSize}
        onFinish={() => onFinishSorting?.()}
      />
    ) : (
      <SortableLibraryRows
        {...order}
        getTitle={getTitle}
        renderRow={(item, dragHandle, isDragging) => (
          <LibraryRowItem item={item} {...shared} dragHandle={dragHandle} isDragging={isDragging} />
        )}
      />
    );
  }
  if (displayMode === "cards")
    return (
      <View style={[styles.cards, { width: columns * buttonSize }]}>
        {items.map((item) => (
          <LibraryCard
            key={item.id}
            item={item}
            width={buttonSize}
            onOpen={onOpen}
            onOpenActions={onOpenActions}
          />
        ))}
        {children}
      </View>
    );
  return (
    <View>
      {items.map((item) => (
        <LibraryRowItem key={item.id} item={item} {...shared} />
      ))}
      {children}
    </View>
  );
}

function FoundItems(props: LibraryItemsProps & { searchQuery: string }) {
  const { items, searchQuery, onOpen, onOpenActions } = props;
  const wanted = searchQuery.trim().toLowerCase();
  const found = items.filter(({ title }) => title.toLowerCase().includes(wanted));
  if (wanted && found.length === 0)
    return <NoPhrasesFound searchTerm={searchQuery} onlyNoResultText />;
  return (
    <View>
      {found.map((item) => (
        <LibraryRowItem
          key={item.id}
          item={item}
          typeLabel={props.typeLabel}
          onOpen={onOpen}
          onOpenActions={(chosen) => runWhenKeyboardIsHidden(() => onOpenActions(chosen))}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  cards: { flexDirection: "row", flexWrap: "wrap", alignSelf: "center", paddingTop: 8 },
});
