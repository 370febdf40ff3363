import {
  BottomSheetScrollView as SheetScrollView,
  useBottomSheetInternal,
} from "@gorhom/bottom-sheet";
import type { ComponentProps, Ref } from "react";
import { ScrollView, type ScrollViewProps } from "react-native";
import { isWebBuild } from "#/platform/target";

export interface BottomSheetScrollViewProps extends ScrollViewProps {
  innerRef?: Ref<ScrollView>;
}

type SheetProps = ComponentProps<typeof SheetScrollView>;

/** Scrolls inside a sheet: at its top, a pull moves the sheet instead. In a card it just scrolls. */
export function BottomSheetScrollView({ innerRef, ...props }: BottomSheetScrollViewProps) {
  const isInSheet = useBottomSheetInternal(true) !== null;
  if (isWebBuild || !isInSheet) return <ScrollView ref={innerRef} {...props} />;
  return <SheetScrollView ref={innerRef as SheetProps["ref"]} {...(props as SheetProps)} />;
}
