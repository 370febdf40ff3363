import { useId, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { DashboardSectionHeader } from "#/library/items/DashboardSectionHeader";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { CardStrip, useRoomBesidePage } from "./CardStrip";
import { selectSquareCardGroups } from "./feedGroups";
import { SquareCard, squareCardTitleSize } from "./SquareCard";
import {
  getCardStarts,
  getCardWidth,
  getResponsiveCardSize,
  getWidthsWithEdgePreview,
  SQUARE_CARD_GAP,
  wordsInTitle,
} from "./squareCardSizes";
import { useWordWidths } from "./useWordWidths";
import { ViewAllButton } from "./ViewAllButton";

const MOST_CARDS = 4;

/** Selected collections. Each card is as wide as its title needs. */
export function VerifiedPhrasesSquareCardCarousel() {
  const groups = useAppSelector(selectSquareCardGroups).slice(0, MOST_CARDS);
  const title = useAppText("squareCardCarousel_title");
  const { width: windowWidth, isTablet } = useMediaQueries();
  const [measuredWidth, setMeasuredWidth] = useState<number>();
  const room = useRoomBesidePage();
  const instance = useId().replaceAll(":", "");
  const scale = isTablet ? 0.9 : 1;
  const titles = groups.map(({ displayName }) => wordsInTitle(displayName));
  const words = useWordWidths(titles.flat(), squareCardTitleSize(scale));
  if (groups.length === 0) return null;

  // Close enough to reserve the height until the strip knows its width.
  const carouselWidth = (measuredWidth ?? windowWidth) - room;
  const height = getResponsiveCardSize(carouselWidth, groups.length);
  const longest = titles.map(words.getLongest);
  const isReady = measuredWidth !== undefined && !longest.includes(undefined);
  const widths = getWidthsWithEdgePreview(
    longest.map((length) => getCardWidth(height, length ?? 0)),
    carouselWidth,
  );
  return (
    <View>
      <DashboardSectionHeader
        text={title}
        rightComponent={<ViewAllButton screen="SquareCardCarousel" />}
      />
      {words.layer}
      <CardStrip
        gap={SQUARE_CARD_GAP}
        snapToOffsets={getCardStarts(widths)}
        decelerationRate="fast"
        onLayout={({ nativeEvent }) => setMeasuredWidth(nativeEvent.layout.width)}
        {...(isReady ? undefined : hiddenFromScreenreadersProps)}
        style={isReady ? undefined : styles.unmeasured}
      >
        {groups.map((group, position) => (
          <SquareCard
            key={group.id}
            group={group}
            position={position}
            width={widths[position]!}
            height={height}
            scale={scale}
            gradientId={`squareCardGradient-${instance}-${position}`}
          />
        ))}
      </CardStrip>
    </View>
  );
}

const styles = StyleSheet.create({ unmeasured: { opacity: 0, pointerEvents: "none" } });
