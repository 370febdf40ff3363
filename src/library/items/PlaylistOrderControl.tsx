/*
 * Draws one button in two states. Outside sorting it shows a label beside an icon; during sorting
 * it shows the word for saving, or a spinner once the saving has begun. Both states call the same
 * `onToggleSorting`, so the caller tells from its own `isSorting` what a press means.
 */
import ArrowDownUp from "lucide-react-native/icons/arrow-down-up";
import { ActivityIndicator, Pressable, StyleSheet, View } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { useAppText } from "#/texts/appText";

interface PlaylistOrderControlProps {
  canSort: boolean;
  isSorting: boolean;
  isSaving: boolean;
  onToggleSorting: () => void;
  /**
   * Only names the button outside sorting, with the visible text as its default. During sorting
   * the name is the word for saving.
   */
  accessibilityLabel?: string;
  /** Takes half the height and answers touches beyond it. */
  compact?: boolean;
}

/**
 * A quarter above and a quarter below bring a half-height button back to the full touch height: if
 * the minimum were 44, that is 11 + 22 + 11.
 */
const touchBeyond = { top: MIN_PRESSABLE_SIZE / 4, bottom: MIN_PRESSABLE_SIZE / 4 };

/** Opens a section's options, or saves its order while it is sorted. */
export function PlaylistOrderControl(props: PlaylistOrderControlProps) {
  const { canSort, isSorting, isSaving, onToggleSorting, compact = false } = props;
  const { isTablet } = useMediaQueries();
  const customize = useAppText("customize");
  const save = useAppText("save");
  // Stands after the first hooks and not before them, because hooks must run in the same order on
  // each render, even if `canSort` changes.
  if (!canSort) return null;
  const iconSize = getHeaderIconSize(isTablet, 16);
  // A minimum and not a fixed height, so that the button can grow with enlarged text.
  const box = [styles.box, { minHeight: compact ? MIN_PRESSABLE_SIZE / 2 : MIN_PRESSABLE_SIZE }];
  const hitSlop = compact ? touchBeyond : undefined;

  // The button is disabled while `isSaving`, so a second press can't start another save. Its label
  // stays even when the spinner replaces the text, which leaves screen readers a name to read.
  // `undefined` keeps `aria-busy` off the button when nothing is being saved.
  if (isSorting)
    return (
      <Pressable
        role="button"
        aria-label={save}
        aria-busy={isSaving || undefined}
        disabled={isSaving}
        hitSlop={hitSlop}
        onPress={onToggleSorting}
        style={box}
      >
        {({ pressed }) =>
          isSaving ? (
            <ActivityIndicator size="small" color={atomColors.B90LapisLazuli} />
          ) : (
            <AppTextBoldSecondary
              fontSizeMultiplier={1.2}
              maxFontSizeMultiplier={1.5}
              style={{ color: pressed ? theme.secondary : atomColors.B90LapisLazuli }}
            >
              {save}
            </AppTextBoldSecondary>
          )
        }
      </Pressable>
    );
  return (
    <Pressable
      role="button"
      aria-label={props.accessibilityLabel ?? customize}
      hitSlop={hitSlop}
      onPress={onToggleSorting}
      style={({ pressed }) => [box, pressed && styles.pressed]}
    >
      <View style={styles.line}>
        <AppTextBoldSecondary
          fontSizeMultiplier={0.85}
          maxFontSizeMultiplier={1.2}
          style={styles.customize}
        >
          {customize}
        </AppTextBoldSecondary>
        <ArrowDownUp width={iconSize} height={iconSize} color={atomColors.B90LapisLazuli} />
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  box: {
    minWidth: MIN_PRESSABLE_SIZE,
    alignItems: "flex-end",
    justifyContent: "center",
    borderRadius: 8,
  },
  line: { flexDirection: "row", alignItems: "center", gap: 8 },
  customize: { color: atomColors.B90LapisLazuli },
  pressed: { opacity: 0.8 },
});
