/*
 * Lays out one carousel page of fixed width and height: a title block at its set height and, below
 * it, a picture fitted into what is left. The picture is dropped altogether when it would come out
 * too small, and the title then stands centered alone.
 */
import { StyleSheet, View } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { rescale } from "#/design/images/rescale";
import type { PitchSlide } from "./usePitchSlideContents";

const SMALLEST_PICTURE = 100;

interface LandingSlideProps extends PitchSlide {
  width: number;
  isLargeScreen: boolean;
  slideHeight: number;
  slideGap: number;
  titleHeight: number;
  titleFontSizeMultiplier: number;
  titleMaxFontSizeMultiplier: number;
}

/** A title, and under it its picture where there is room for one. */
export function LandingSlide({ title, image, slideGap, titleHeight, ...props }: LandingSlideProps) {
  // On a very narrow window the measured width can be zero or negative; at least 1 keeps the
  // fitting and the layout valid.
  const width = Math.max(props.width, 1);
  // With a slide height of 400, a title of 80 and a gap of 20, 300 is left. When the slide is only
  // as high as its title, the result would be negative and becomes 0.
  const room = Math.max(0, props.slideHeight - titleHeight - slideGap);
  const picture = rescale(
    image,
    Math.min(width, props.isLargeScreen ? 520 : 380),
    Math.min(room, 600),
  );
  // The fitted height is checked too, because the width limit also goes into the fitting and may
  // leave a low picture in ample room.
  const showsPicture = room >= SMALLEST_PICTURE && picture.height >= SMALLEST_PICTURE;
  return (
    <View style={[styles.slide, { width, height: props.slideHeight, gap: slideGap }]}>
      <View style={[styles.title, { height: titleHeight }]}>
        <AppTextBoldSecondary
          role="heading"
          numberOfLines={2}
          adjustsFontSizeToFit
          minimumFontScale={0.75}
          fontSizeMultiplier={props.titleFontSizeMultiplier}
          maxFontSizeMultiplier={props.titleMaxFontSizeMultiplier}
          style={styles.titleText}
        >
          {title}
        </AppTextBoldSecondary>
      </View>
      {showsPicture && <image.Picture width={picture.width} height={picture.height} />}
    </View>
  );
}

const styles = StyleSheet.create({
  slide: { alignItems: "center", justifyContent: "center" },
  title: { width: "100%", maxWidth: 450, justifyContent: "flex-end", overflow: "hidden" },
  titleText: { textAlign: "center" },
});
