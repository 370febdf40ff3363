/*
 * Draws one library item as a card of the given width and passes the item itself to the callbacks:
 * a press opens it, a long press asks for its actions.
 */
import { memo } from "react";
import { StyleSheet } from "react-native";
import { ContentGroupType } from "#/texts/contentGroupsSection";
import { AreaButton, PlaylistButton } from "./AreaOrPlaylistButton";
import type { LibraryItemProps } from "./LibraryRowItem";

interface LibraryCardProps extends LibraryItemProps {
  width: number;
}

export const LibraryCard = memo(function LibraryCard(props: LibraryCardProps) {
  const { item, onOpen, onOpenActions, width } = props;
  // Items without a type, as playlists are, fall to the second branch, so `AreaButton` needs an
  // explicit `Area`.
  const Button = item.type === ContentGroupType.Area ? AreaButton : PlaylistButton;
  return (
    <Button
      text={item.title}
      imageUrl={item.image}
      starred={item.starred}
      numberOfLines={3}
      onPress={() => onOpen(item)}
      onLongPress={() => onOpenActions(item)}
      style={[styles.card, { width }]}
    />
  );
});

const styles = StyleSheet.create({ card: { marginBottom: 16 } });
