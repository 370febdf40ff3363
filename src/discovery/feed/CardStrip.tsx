import { type ReactNode, useRef } from "react";
import { ScrollView, type ScrollViewProps, View } from "react-native";
import { designSystemSizes } from "#/design/tokens/sizes";
import { StripArrows } from "./StripArrows";

interface CardStripProps extends ScrollViewProps {
  gap: number;
  children: ReactNode;
}

/** Cards side by side that run on beyond the edge. */
export function CardStrip({ gap, ...props }: CardStripProps) {
  const strip = useRef<ScrollView>(null);
  return (
    <View>
      <ScrollView
        ref={strip}
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        {...props}
        contentContainerStyle={{ gap, paddingHorizontal: designSystemSizes.layout.gutter }}
      />
      <StripArrows strip={strip} />
    </View>
  );
}
