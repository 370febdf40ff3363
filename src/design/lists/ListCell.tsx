import type { Ref } from "react";
import { View, type ViewProps } from "react-native";

/** A row's place in a list, with its number for `useReadingOrder`. */
export function ListCell({ index, ...props }: ViewProps & { index: number; ref?: Ref<View> }) {
  const place = { dataSet: { row: index } } as object;
  return <View {...place} {...props} />;
}
