/*
 * Shows the pitch slides in a horizontally paged scroller, with dots below and, in web builds, an
 * arrow on either side of them. The measured size of the scroller's area is kept in state and
 * feeds both the slides and the carousel hook, so that page offsets and slide widths match. The
 * hook owns the current page and hands back the scroller's props; dots and arrows only read that
 * page or ask for a step. Title sizes come from the window height, and the pictures get the height
 * that remains.
 */
import ChevronLeft from "lucide-react-native/icons/chevron-left";
import ChevronRight from "lucide-react-native/icons/chevron-right";
import { useState } from "react";
import { Pressable, ScrollView, StyleSheet, View } from "react-native";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { isWebBuild } from "#/platform/target";
import { useAppText } from "#/texts/appText";
import { getLandingSizes } from "./landingSizes";
import { LandingSlide } from "./LandingSlide";
import { PageIndicator } from "./PageIndicator";
import { useCarousel } from "./useCarousel";
import { usePitchSlideContents } from "./usePitchSlideContents";

/**
 * The height of the controls row with its margins: 32 + 16 above + 20 below = 68. Change it
 * together with the "controls" style.
 */
const CONTROLS_HEIGHT = 68;
const { gutter } = designSystemSizes.layout;

export function PitchCarousel() {
  const slides = usePitchSlideContents();
  // Part of each slide's key, so a change of language mounts the slides anew instead of updating
  // them in place.
  const userLocale = useAppSelector(selectUserLocale);
  const { width: windowWidth, height: windowHeight, isTablet, isLargeScreen } = useMediaQueries();
  // A first guess until onLayout reports the real size. The height of 0 makes the slides as high
  // as their titles, so no picture is drawn before the room for it is known.
  const [area, setArea] = useState({ width: windowWidth - 2 * gutter, height: 0 });
  const sizes = getLandingSizes(windowHeight, isTablet);
  const { lineHeight } = useScaledFontSize(
    sizes.titleFontSizeMultiplier,
    sizes.titleMaxFontSizeMultiplier,
  );
  // Room for the two lines a title may take, plus a little: a line height of 30 gives 66. All
  // slides share this height, which keeps their titles level.
  const titleHeight = 2.2 * lineHeight;
  const { current, step, scrollerProps } = useCarousel(slides.length, area.width);
  const dots = (
    <PageIndicator pages={slides.length} activePage={current} color={atomColors.T80LMRTealDark} />
  );

  // The basis covers the title and the controls, and flexShrink 0 prevents the carousel from
  // getting lower than that. Anything above it comes from flexGrow and goes to the pictures. In a
  // window too low even for this, the content around it has to scroll.
  return (
    <View style={[styles.carousel, { flexBasis: titleHeight + CONTROLS_HEIGHT }]}>
      <View
        style={styles.area}
        onLayout={({ nativeEvent: { layout } }) =>
          setArea({ width: layout.width, height: layout.height })
        }
      >
        <ScrollView
          {...scrollerProps}
          horizontal
          pagingEnabled
          showsHorizontalScrollIndicator={false}
          scrollEventThrottle={16}
          style={styles.scroller}
        >
          {slides.map((slide) => (
            <LandingSlide
              {...sizes}
              {...slide}
              key={`${userLocale} ${slide.title}`}
              width={area.width}
              isLargeScreen={isLargeScreen}
              slideHeight={Math.max(area.height, titleHeight)}
              titleHeight={titleHeight}
            />
          ))}
        </ScrollView>
      </View>
      {isWebBuild ? (
        <View style={styles.controls}>
          <Arrow forward={false} disabled={current === 0} onPress={() => step(-1)} />
          {dots}
          <Arrow forward disabled={current >= slides.length - 1} onPress={() => step(1)} />
        </View>
      ) : (
        <View style={styles.controls}>{dots}</View>
      )}
    </View>
  );
}

interface ArrowProps {
  forward: boolean;
  disabled: boolean;
  onPress: () => void;
}

/**
 * The arrows stop at the first and last page, unlike the automatic advance, which goes round. The
 * caller decides when an arrow is disabled; here that blocks the press, tells assistive technology
 * and grays the chevron.
 */
function Arrow({ forward, disabled, onPress }: ArrowProps) {
  const label = useAppText(forward ? "accessibility_next" : "accessibility_previous");
  const Chevron = forward ? ChevronRight : ChevronLeft;
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-disabled={disabled || undefined}
      disabled={disabled}
      hitSlop={8}
      onPress={onPress}
      style={styles.arrow}
    >
      <Chevron
        width={20}
        height={20}
        color={disabled ? atomColors.N40LightGray : atomColors.N80Jet}
      />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  carousel: { flexGrow: 1, flexShrink: 0, paddingHorizontal: gutter },
  area: { flex: 1 },
  scroller: { flex: 1 },
  controls: {
    flexDirection: "row",
    height: 32,
    alignItems: "center",
    justifyContent: "center",
    gap: 8,
    marginTop: 16,
    marginBottom: 20,
  },
  arrow: { width: 32, height: 32, alignItems: "center", justifyContent: "center" },
});
