/*
 * Draws a collection as a coloured card with its name and number of phrases. A press opens the
 * group, a long press its actions. The position picks one of the palettes, and the picture behind
 * the texts is drawn as SVG from that palette, in the exact size of the card.
 */
import { useNavigation } from "@react-navigation/native";
import { Pressable, StyleSheet, View } from "react-native";
import Svg, { G, LinearGradient, Path, Rect, Stop } from "react-native-svg";
import { getContentGroupLabelIds } from "#/content/contentGroupLabels";
import { usePhraseCount } from "#/content/usePhraseCount";
import { openContentGroup } from "#/content/groups/openContentGroup";
import { openContentGroupActions } from "#/content/groups/openContentGroupActions";
import { AppTextBoldPrimary, AppTextPrimary } from "#/design/text/AppText";
import { atomColors as c } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import type { AppNavigation } from "#/routes/params";
import type { ContentGroup } from "#/services/records";
import { useAppDispatch } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { usePhraseCountText } from "#/texts/usePhraseCountText";

/**
 * The angle is in degrees, clockwise from straight up: 45 points to the top right, 135 to the
 * bottom right. There the second colour is strongest, over a ground of the first.
 */
interface Palette {
  angle: number;
  from: string;
  to: string;
  wave: string;
  text: string;
}
const palettes: Palette[] = [
  {
    angle: 45,
    from: c.B80LMRBlueDark,
    to: c.B30LightSkyBlue,
    wave: c.B100PrussianBlue,
    text: c.N10White,
  },
  // White can't be read on yellow.
  {
    angle: 135,
    from: c.Y70SelectiveYellow,
    to: c.Y30Peach,
    wave: c.Y10Cornsilk,
    text: c.BR100Bistre,
  },
  {
    angle: 45,
    from: c.P90BigDipOruby,
    to: c.P40FlamingoPink,
    wave: c.P60LMRPinkLight,
    text: c.N10White,
  },
  {
    angle: 45,
    from: c.T80LMRTealDark,
    to: c.T40OceanGreen,
    wave: c.T100DeepJungle,
    text: c.N10White,
  },
];

/**
 * Only the first value follows the scale: 1.2 gives 1.32, while the upper limit stays at 1.6.
 */
export const squareCardTitleSize = (scale: number) => ({
  fontSizeMultiplier: 1.1 * scale,
  maxFontSizeMultiplier: 1.6,
});

interface SquareCardProps {
  group: ContentGroup;
  position: number;
  width: number;
  height: number;
  /** The scale of the texts. */
  scale: number;
  /** Unique in the whole page. */
  gradientId: string;
}

/** A collection as a card with a colourful picture. */
export function SquareCard(props: SquareCardProps) {
  const { group, position, width, height, scale, gradientId } = props;
  const { type, displayName } = group;
  const navigation = useNavigation<AppNavigation>();
  const dispatch = useAppDispatch();
  const eyebrow = useAppText("squareCardCarousel_eyebrow");
  const phraseCount = usePhraseCount(getContentGroupLabelIds(group));
  const countText = usePhraseCountText(phraseCount);
  // A count of 0 is shown neither on the card nor in its label.
  const count = phraseCount > 0 ? countText : undefined;
  // The palettes repeat: position 5 of 4 palettes takes the one at index 1. The position must be a
  // whole number from 0 up, or there is no palette.
  const palette = palettes[position % palettes.length]!;
  const color = palette.text;

  // Blank texts are left out of the label. Groups of the type "Branch" have no actions on a long
  // press.
  return (
    <Pressable
      role="button"
      aria-label={[eyebrow, displayName, count].filter((text) => text?.trim()).join(". ")}
      onPress={() => openContentGroup(navigation, group)}
      onLongPress={type === "Branch" ? undefined : () => openContentGroupActions(dispatch, group)}
      style={({ pressed }) => [styles.card, { width, height }, pressed && styles.pressed]}
    >
      <Ground palette={palette} width={width} height={height} gradientId={gradientId} />
      <AppTextPrimary
        fontSizeMultiplier={0.9 * scale}
        maxFontSizeMultiplier={1.3}
        numberOfLines={1}
        style={{ color }}
      >
        {eyebrow}
      </AppTextPrimary>
      <View style={styles.name}>
        <AppTextBoldPrimary {...squareCardTitleSize(scale)} numberOfLines={2} style={{ color }}>
          {displayName}
        </AppTextBoldPrimary>
        {count ? (
          <AppTextPrimary
            fontSizeMultiplier={0.85 * scale}
            maxFontSizeMultiplier={1.2}
            numberOfLines={1}
            style={{ color }}
          >
            {count}
          </AppTextPrimary>
        ) : null}
      </View>
    </Pressable>
  );
}

/** The light colour gathers in its corner, clear of the texts. */
const glow = [
  ["0%", 0],
  ["40%", 0.05],
  ["60%", 0.18],
  ["80%", 0.5],
  ["100%", 1],
] as const;

/**
 * The gradient is looked up by its id. On the web ids belong to the whole document, so two cards
 * with the same one would share a gradient.
 */
interface GroundProps extends Pick<SquareCardProps, "width" | "height" | "gradientId"> {
  palette: Palette;
}

function Ground({ palette, width, height, gradientId }: GroundProps) {
  const angle = (palette.angle * Math.PI) / 180;
  // The direction as a vector. The cosine is negated because y grows downwards in SVG: 45 degrees
  // gives about 0.71 across and -0.71 down.
  const [across, down] = [Math.sin(angle), -Math.cos(angle)];
  // Long enough for the gradient to run from corner to corner. At 45 degrees the reach is about
  // 70.7, so the line starts at 0%, 100% and ends at 100%, 0%. At 90 degrees it is 50, from the
  // left edge to the right one.
  const reach = 50 * (Math.abs(across) + Math.abs(down));
  const at = (share: number) => `${Math.round(50 + share * reach)}%`;
  // What comes later lies on top: the plain ground, the glow, then the wave in the bottom left
  // corner. The wave is drawn for a card of 180 by 180 and stretched with each side, so a width of
  // 270 makes it 1.5 times as wide.
  return (
    <View {...hiddenFromScreenreadersProps} style={styles.ground}>
      <Svg width={width} height={height}>
        <LinearGradient
          id={gradientId}
          x1={at(-across)}
          y1={at(-down)}
          x2={at(across)}
          y2={at(down)}
        >
          {glow.map(([offset, opacity]) => (
            <Stop key={offset} offset={offset} stopColor={palette.to} stopOpacity={opacity} />
          ))}
        </LinearGradient>
        <Rect width={width} height={height} fill={palette.from} />
        <Rect width={width} height={height} fill={`url(#${gradientId})`} />
        <G transform={`scale(${width / 180} ${height / 180})`}>
          <Path d="M0 122 C44 122 45 180 96 180 H0 Z" fill={palette.wave} />
        </G>
      </Svg>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    borderRadius: 16,
    overflow: "hidden",
    paddingVertical: 18,
    paddingHorizontal: 16,
    gap: 4,
  },
  pressed: { opacity: 0.85 },
  ground: { position: "absolute", top: 0, left: 0 },
  name: { gap: 2 },
});
