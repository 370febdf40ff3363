import { type RefObject, useLayoutEffect } from "react";
import { type LayoutChangeEvent, View, type ViewProps } from "react-native";

type OnLayout = ViewProps["onLayout"];

const listeners = new Map<Element, OnLayout>();
let sizes: ResizeObserver | undefined;

/**
 * Observes the sizes of rows. The view's own `onLayout` measures each row again later, which forces the browser to
 * calculate the page's layout each time.
 */
const watch = () =>
  (sizes ??= new ResizeObserver((changes) => {
    for (const { target, contentRect } of changes)
      listeners.get(target)?.({
        nativeEvent: { layout: contentRect },
      } as unknown as LayoutChangeEvent);
  }));

interface ListCellProps extends ViewProps {
  index: number;
  ref: RefObject<View | null>;
}

/** A row's place in a list, with its number for `useReadingOrder`. */
export function ListCell({ index, onLayout, ref, ...props }: ListCellProps) {
  const place = { dataSet: { row: index } } as object;
  useLayoutEffect(() => {
    listeners.set(ref.current as unknown as Element, onLayout);
  }, [ref, onLayout]);
  useLayoutEffect(() => {
    const row = ref.current as unknown as Element;
    watch().observe(row);
    return () => {
      watch().unobserve(row);
      listeners.delete(row);
    };
  }, [ref]);
  return <View ref={ref} {...place} {...props} />;
}
