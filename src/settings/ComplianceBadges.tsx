import { Pressable, StyleSheet, View, type PressableProps } from "react-native";
import Svg, { Circle, Path } from "react-native-svg";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { extractAppTextElements, useAppText } from "#/texts/appText";

interface ComplianceBadgeProps {
  /** Without it the badge can't be pressed. */
  onPress?: () => void;
}

/** A staff with its snake, between two wings. */
const HipaaSeal = () => (
  <Svg width={32} height={26} viewBox="0 0 32 26" fill="none">
    <Path
      d="M16 3v21M12.5 20c0-2.5 7-2.5 7-5.5S12.5 12 12.5 9.5 19.5 7.5 19 5"
      stroke={atomColors.N80Jet}
      strokeWidth={1.8}
      strokeLinecap="round"
    />
    <Path
      d="M13.5 4.500C9.5 2.5 5 3 1.5 5c1 2.5 3 3.8 5.5 4 1.8 0 4.5-.8 6.5-2.800ZM18.5 4.500C22.5 2.5 27 3 30.5 5c-1 2.5-3 3.8-5.5 4-1.8 0-4.5-.8-6.5-2.800Z"
      fill={atomColors.N80Jet}
    />
    <Circle cx={16} cy={2.5} r={2} fill={atomColors.N80Jet} />
  </Svg>
);

/** A lock in a ring of twelve dots. */
const GdprSeal = () => (
  <Svg width={26} height={26} viewBox="0 0 26 26" fill="none">
    {Array.from({ length: 12 }, (_, index) => {
      const angle = (index * Math.PI) / 6;
      return (
        <Circle
          key={index}
          cx={13 + 11.2 * Math.sin(angle)}
          cy={13 - 11.2 * Math.cos(angle)}
          r={1.3}
          fill={atomColors.N80Jet}
        />
      );
    })}
    <Path d="M8.5 12h9v6.500h-9Z" fill={atomColors.N80Jet} />
    <Path d="M10.5 12V9.500a2.5 2.5 0 0 1 5 0V12" stroke={atomColors.N80Jet} strokeWidth={1.6} />
  </Svg>
);

export function HipaaBadge({ onPress }: ComplianceBadgeProps) {
  return (
    <Frame onPress={onPress}>
      <HipaaSeal />
      <Lines text={useAppText("hipaaCompliant")} smallCap={0.7} />
    </Frame>
  );
}

export function GdprBadge({ onPress }: ComplianceBadgeProps) {
  return (
    <Frame onPress={onPress}>
      <GdprSeal />
      <Lines text={useAppText("gdprCompliant")} smallCap={0.8} />
    </Frame>
  );
}

function Frame({ onPress, children }: ComplianceBadgeProps & Pick<PressableProps, "children">) {
  return (
    <Pressable
      role={onPress ? "link" : undefined}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [styles.frame, pressed && styles.pressed]}
    >
      {children}
    </Pressable>
  );
}

function Lines({ text, smallCap }: { text: string; smallCap: number }) {
  return (
    <View style={styles.lines}>
      {extractAppTextElements(text).map((piece) =>
        piece.type === "Emphasis" ? (
          <AppTextBoldSecondary key={piece.text} numberOfLines={1} maxFontSizeMultiplier={1.1}>
            {piece.text}
          </AppTextBoldSecondary>
        ) : (
          <AppTextSecondary
            key={piece.text}
            fontSizeMultiplier={11 / 15}
            maxFontSizeMultiplier={smallCap}
            style={styles.small}
          >
            {piece.text.trim()}
          </AppTextSecondary>
        ),
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
    minHeight: MIN_PRESSABLE_SIZE,
    flexShrink: 0,
    paddingVertical: 6,
    paddingHorizontal: 12,
    borderRadius: 8,
    backgroundColor: atomColors.N30Platinum,
  },
  pressed: { backgroundColor: atomColors.N40LightGray },
  lines: { flex: 1, minWidth: 0 },
  small: { textTransform: "uppercase" },
});
