import Info from "lucide-react-native/icons/info";
import ShieldCheck from "lucide-react-native/icons/shield-check";
import { useEffect, useState, type ReactNode } from "react";
import { Animated, StyleSheet, View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { AppTextPrimary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { FlipCard } from "./FlipCard";
import { liveTranslateStyles } from "./liveTranslateStyles";
import { VerifiedTranslationInformation } from "./VerifiedTranslationInformation";

const HEADER_HEIGHT = 32;
const LARGEST_TITLE = 1.4;
const BORDER_WIDTH = 3;
const APPEAR_MS = 300;
const DISAPPEAR_MS = 150;
const { gapBetweenBoxes } = liveTranslateStyles;

interface VerifiedTranslationFrameProps {
  verified: boolean;
  flexDirection: "row" | "column";
  textScaleMultiplier?: number;
  /** The two language boxes. */
  children: ReactNode;
}

/**
 * Frames the two boxes of a result. For a verified phrase it adds a header, whose button flips the card to an
 * explanation.
 */
export function VerifiedTranslationFrame({
  verified,
  flexDirection,
  textScaleMultiplier = 1,
  children,
}: VerifiedTranslationFrameProps) {
  const [isExplained, setExplained] = useState(false);
  if (isExplained && !verified) setExplained(false);
  const toggleExplanation = () => setExplained((wasExplained) => !wasExplained);
  const { headerHeight, gap, borderWidth } = useFrameMovement(verified, textScaleMultiplier);

  return (
    <FlipCard
      isFlipped={verified && isExplained}
      containerStyle={[
        flexDirection === "row" ? styles.low : styles.high,
        verified && styles.verifiedContainer,
      ]}
      frontSide={
        <View style={styles.front}>
          {verified ? <Header minHeight={headerHeight} onExplain={toggleExplanation} /> : null}
          <Animated.View
            style={[
              styles.content,
              { flexDirection, gap, borderWidth },
              verified && { borderColor: atomColors.B100PrussianBlue },
            ]}
          >
            {children}
          </Animated.View>
        </View>
      }
      backSide={verified ? <VerifiedTranslationInformation onClose={toggleExplanation} /> : null}
    />
  );
}

/** Animates the layout, which the native driver doesn't support. */
function useFrameMovement(verified: boolean, textScale: number) {
  const [values] = useState(() => ({
    headerHeight: new Animated.Value(0),
    gap: new Animated.Value(gapBetweenBoxes),
    borderWidth: new Animated.Value(0),
  }));
  const reduceMotion = useAppSelector(selectAccessibilityReduceMotion);
  useEffect(() => {
    const duration = reduceMotion ? 0 : verified ? APPEAR_MS : DISAPPEAR_MS;
    const move = (value: Animated.Value, toValue: number) =>
      Animated.timing(value, { toValue, duration, useNativeDriver: false });
    Animated.parallel([
      move(values.headerHeight, verified ? HEADER_HEIGHT * Math.min(textScale, LARGEST_TITLE) : 0),
      move(values.gap, verified ? 0 : gapBetweenBoxes),
      move(values.borderWidth, verified ? BORDER_WIDTH : 0),
    ]).start();
  }, [values, verified, textScale, reduceMotion]);
  return values;
}

function Header({ minHeight, onExplain }: { minHeight: Animated.Value; onExplain: () => void }) {
  const title = useAppText("liveTranslateVerifiedPhrase_text");
  const explain = useAppText("liveTranslationVerifiedPhrase_showInfoButtonAccessibilityLabel");
  return (
    <Animated.View style={[styles.header, { minHeight }]}>
      <View style={styles.title}>
        <ShieldCheck width={24} height={24} color={atomColors.N10White} />
        <AppTextPrimary
          numberOfLines={1}
          maxFontSizeMultiplier={LARGEST_TITLE}
          style={styles.titleText}
        >
          {title}
        </AppTextPrimary>
      </View>
      <PressableIcon
        iconWidth={18}
        pressAreaAlignment={PressAreaAlignment.Right}
        accessibilityLabel={explain}
        onPress={onExplain}
        style={styles.info}
      >
        {({ pressed }) => (
          <Info width={20} height={20} color={atomColors.N10White} opacity={pressed ? 0.8 : 1} />
        )}
      </PressableIcon>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  high: { minHeight: 300 },
  /** Phones in landscape have no room for more. */
  low: { minHeight: 200 },
  verifiedContainer: { marginHorizontal: designSystemSizes.layout.gutter },
  front: { flex: 1 },
  header: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    alignContent: "center",
    justifyContent: "space-between",
    paddingHorizontal: 14,
    backgroundColor: atomColors.B100PrussianBlue,
    borderTopLeftRadius: 10,
    borderTopRightRadius: 10,
  },
  title: { flexDirection: "row", alignItems: "center", flexShrink: 1, gap: 8 },
  titleText: { fontWeight: "700", flexShrink: 1 },
  /** Lets the press area extend beyond the slim header. */
  info: { marginVertical: -8 },
  content: {
    flex: 1,
    borderColor: "transparent",
    borderBottomLeftRadius: 10,
    borderBottomRightRadius: 10,
  },
});
