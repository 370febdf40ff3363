import type { ReactNode } from "react";
import { ScrollView, type ScrollViewProps } from "react-native";
import { designSystemSizes } from "#/design/tokens/sizes";

interface CardStripProps extends ScrollViewProps {
  gap: number;
  children: ReactNode;
}

/** Cards side by side that run on beyond the edge. */
export function CardStrip({ gap, contentContainerStyle, ...props }: CardStripProps) {
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      {...props}
      contentContainerStyle={[
        { gap, paddingHorizontal: designSystemSizes.layout.gutter },
        contentContainerStyle,
      ]}
    />
  );
}
