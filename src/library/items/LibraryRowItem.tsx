/*
 * Turns a library item into a `YourLibraryRow` by handing over its fields one by one and binding
 * the callbacks to the item. `LibraryItemProps` is the part that the cards share; a row adds a
 * type label and what it needs while it is dragged. A starred item gets a small star in front of
 * its subtitle.
 */
import Star from "lucide-react-native/icons/star";
import { memo, type ReactNode } from "react";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import type { LibraryListItem } from "./LibraryListItem";
import { YourLibraryRow } from "./YourLibraryRow";

export interface LibraryItemProps {
  item: LibraryListItem;
  onOpen: (item: LibraryListItem) => void;
  onOpenActions: (item: LibraryListItem) => void;
}

interface LibraryRowItemProps extends LibraryItemProps {
  /** Replaces the name of the item's type. */
  typeLabel?: string;
  dragHandle?: ReactNode;
  isDragging?: boolean;
}

/**
 * `memo` compares props by identity: a new item object, callback or `dragHandle` element draws the
 * row again, so callers need stable ones to gain from it.
 */
export const LibraryRowItem = memo(function LibraryRowItem(props: LibraryRowItemProps) {
  const { item, onOpen, onOpenActions, dragHandle, isDragging } = props;
  return (
    <YourLibraryRow
      title={item.title}
      labelIds={item.labelIds}
      image={item.image}
      type={item.type}
      typeLabel={props.typeLabel}
      isLastUsed={item.isLastUsed}
      subtitleLeadingIcon={item.starred ? <StarMark /> : undefined}
      onPress={() => onOpen(item)}
      onActionsPress={() => onOpenActions(item)}
      dragHandle={dragHandle}
      isDragging={isDragging}
    />
  );
});

function StarMark() {
  const { isTablet } = useMediaQueries();
  const size = isTablet ? 16 : 12;
  return (
    <Star
      width={size}
      height={size}
      color={atomColors.Y80LMRYellowDark}
      fill={atomColors.Y60LMRYellowLight}
    />
  );
}
