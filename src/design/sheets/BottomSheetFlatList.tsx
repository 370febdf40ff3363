import { BottomSheetFlatList as SheetFlatList, useBottomSheetInternal } from "@gorhom/bottom-sheet";
import type { ComponentProps, Ref } from "react";
import { FlatList, type FlatListProps } from "react-native";
import { isWebBuild } from "#/platform/target";

interface BottomSheetFlatListProps<Item> extends FlatListProps<Item> {
  innerRef?: Ref<FlatList<Item>>;
}

/** A long list inside a sheet: at its top, a pull moves the sheet instead. In a card it just scrolls. */
export function BottomSheetFlatList<Item>({ innerRef, ...props }: BottomSheetFlatListProps<Item>) {
  const isInSheet = useBottomSheetInternal(true) !== null;
  if (isWebBuild || !isInSheet) return <FlatList ref={innerRef} {...props} />;
  type SheetProps = ComponentProps<typeof SheetFlatList<Item>>;
  return <SheetFlatList ref={innerRef as SheetProps["ref"]} {...(props as SheetProps)} />;
}
