/*
 * Shows pulsing grey blocks in place of a section until its content is there. The section's name
 * picks the shape from a table, and the wrapper swaps the blocks for the children as soon as
 * loading ends. The pulse is a shared value that an effect starts and stops, and it rests if the
 * user wants less motion.
 */
import { type ReactNode, useEffect } from "react";
import { StyleSheet, View, type ViewStyle } from "react-native";
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from "react-native-reanimated";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { designSystemSizes } from "#/design/tokens/sizes";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";

type LoadingSectionName = "squareCards" | "highlights" | "popular" | "collaborations";

/**
 * Blocks in a column have no width and stretch to the section. Those in a row have a fixed one and
 * may run over the edge, where the skeleton cuts them off: two popular blocks need 300 + 12 + 300.
 */
const blocks: Record<LoadingSectionName, { isRow?: true; gap: number; block: ViewStyle }> = {
  squareCards: { isRow: true, gap: 8, block: { width: 180, height: 180, borderRadius: 16 } },
  popular: { isRow: true, gap: 12, block: { width: 300, height: 80, borderRadius: 6 } },
  collaborations: { gap: 16, block: { height: 108, borderRadius: 16 } },
  highlights: { gap: 16, block: { height: 72, borderRadius: 12 } },
};

interface VerifiedPhrasesLoadingSectionProps {
  section: LoadingSectionName;
  loading: boolean;
  children: ReactNode;
}

/** Placeholder for a section while content is loaded for the first time. */
export function VerifiedPhrasesLoadingSection(props: VerifiedPhrasesLoadingSectionProps) {
  // The children are mounted only once loading is over, so their effects don't run behind the
  // skeleton.
  return props.loading ? <SectionSkeleton section={props.section} /> : props.children;
}

function SectionSkeleton({ section }: { section: LoadingSectionName }) {
  const { isRow, gap, block } = blocks[section];
  const isStill = useAppSelector(selectAccessibilityReduceMotion);
  const opacity = useSharedValue(1);
  useEffect(() => {
    // Full opacity also ends a pulse that was halfway when the setting changed. Otherwise the
    // value goes to 0.45 and back without end, 1.4 seconds for both ways.
    if (isStill) opacity.set(1);
    else opacity.set(withRepeat(withTiming(0.45, { duration: 700 }), -1, true));
    // An endless animation doesn't stop by itself, so it is cancelled on unmount and before
    // another start.
    return () => cancelAnimation(opacity);
  }, [isStill, opacity]);
  const pulse = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return (
    <Animated.View
      {...hiddenFromScreenreadersProps}
      testID={`verified-phrases-${section}-skeleton`}
      style={[styles.skeleton, pulse]}
    >
      {section === "popular" ? null : (
        <View style={styles.heading}>
          <View style={styles.title} />
        </View>
      )}
      <View style={{ gap, flexDirection: isRow ? "row" : "column" }}>
        <View style={[styles.block, block]} />
        <View style={[styles.block, block]} />
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  skeleton: {
    pointerEvents: "none",
    overflow: "hidden",
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  heading: { height: 48, justifyContent: "center" },
  title: { width: 180, height: 22, borderRadius: 4, backgroundColor: atomColors.N30Platinum },
  block: { backgroundColor: atomColors.N30Platinum },
});
