import { type Ref, useLayoutEffect, useRef } from "react";
import { View, type ViewProps } from "react-native";

/** A row's place in a list, with its number for `useReadingOrder`. */
export function ListCell({
  index,
  onLayout,
  ...props
}: ViewProps & { index: number; ref?: Ref<View> }) {
  const place = { dataSet: { row: index } } as object;
  const isThere = useRef(false);
  useLayoutEffect(() => {
    isThere.current = true;
    return () => {
      isThere.current = false;
    };
  }, []);
  return (
    <View
      {...place}
      {...props}
      onLayout={(event) => {
        // Browsers tell a size a moment later, and the list fails over one of a row that has gone.
        if (isThere.current) onLayout?.(event);
      }}
    />
  );
}
