import type { ScrollViewProps, ViewStyle } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useHeaderScroll } from "#/design/headers/headerScroll";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";

const page: ViewStyle = { flex: 1, backgroundColor: atomColors.N10White };

export interface PageScrollOptions {
  /** The rows bring their side margins themselves. */
  edgeToEdge?: boolean;
}

/** For pages whose scroller is a list of its own: spread over the list, it becomes a page like any other. */
export function usePageScroll({ edgeToEdge = false }: PageScrollOptions = {}) {
  const { bottom } = useSafeAreaInsets();
  const { onScroll } = useHeaderScroll();
  const content: ViewStyle = {
    ...pageColumn,
    paddingHorizontal: edgeToEdge ? 0 : designSystemSizes.layout.gutter,
    paddingBottom: bottom + 24,
  };
  return {
    style: page,
    contentContainerStyle: content,
    scrollEventThrottle: 16,
    onScroll,
  } satisfies ScrollViewProps;
}
