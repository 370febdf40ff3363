import { BottomSheetFlatList as SheetFlatList, useBottomSheetInternal } from "@gorhom/bottom-sheet";
import type { ComponentProps } from "react";
import { FlatList, type FlatListProps } from "react-native";
import { isWebBuild } from "#/platform/target";

/** A long list inside a sheet: at its top, a pull moves the sheet instead. In a card it just scrolls. */
export function BottomSheetFlatList<Item>(props: FlatListProps<Item>) {
  const isInSheet = useBottomSheetInternal(true) !== null;
  if (isWebBuild || !isInSheet) return <FlatList {...props} />;
  return <SheetFlatList {...(props as ComponentProps<typeof SheetFlatList<Item>>)} />;
}
