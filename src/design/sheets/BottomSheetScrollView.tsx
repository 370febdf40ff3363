import { createContext, use, type ReactNode, type Ref } from "react";
import { ScrollView, type ScrollViewProps } from "react-native";

interface BottomSheetScrollViewProps extends ScrollViewProps {
  innerRef?: Ref<ScrollView>;
}

type RenderScroll = (props: ScrollViewProps & { ref?: Ref<ScrollView> }) => ReactNode;

const renderPlainScroll: RenderScroll = (props) => <ScrollView {...props} />;

/** The sheet around says what scrolls in it, so that texts outside of sheets don't wait for their code. */
export const SheetScroll = createContext(renderPlainScroll);

/** Scrolls inside a sheet: at its top, a pull moves the sheet instead. In a card it just scrolls. */
export function BottomSheetScrollView({ innerRef, ...props }: BottomSheetScrollViewProps) {
  const renderScroll = use(SheetScroll);
  return renderScroll({ ...props, ref: innerRef });
}
