import { type ReactNode, useRef } from "react";
import { ScrollView, type ScrollViewProps, View } from "react-native";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { StripArrows } from "./StripArrows";

interface CardStripProps extends ScrollViewProps {
  gap: number;
  children: ReactNode;
}

/** The space beside the page's column, which strips use up to the edge of the window. */
export const useRoomBesidePage = (): number =>
  Math.max(0, (useMediaQueries().width - pageColumn.maxWidth) / 2);

/** A row of cards that scrolls sideways. */
export function CardStrip({ gap, ...props }: CardStripProps) {
  const strip = useRef<ScrollView>(null);
  const room = useRoomBesidePage();
  const paddingHorizontal = designSystemSizes.layout.gutter + room;
  return (
    <View style={{ marginHorizontal: -room }}>
      <ScrollView
        ref={strip}
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        {...props}
        contentContainerStyle={{ gap, paddingHorizontal }}
      />
      <StripArrows strip={strip} />
    </View>
  );
}
