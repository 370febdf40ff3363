/*
 * Offers the service modes as a group of radio buttons in a dialog that covers its parent. The
 * chosen mode is read from the settings passed in, and a press sends a different mode to the desk.
 * The panel keeps no open state of its own: a choice, the title row's cancel and a back press all
 * call onClose, and the parent has to take the panel away.
 */
import Check from "lucide-react-native/icons/check";
import { useRef } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { insideRing } from "#/design/buttons/insideRing";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { useBackPress } from "#/design/overlays/useBackPress";
import { useFocusInside } from "#/design/overlays/useFocusInside";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import type { LinguisticMode } from "#/offline/contract/labSettings";
import type { LabSituation } from "../labSituation";
import { SERVICE_MODE, serviceModes } from "./serviceModes";

/** Lies over the whole lab until a mode is chosen. */
export function ServiceModePanel({
  desk,
  settings,
  onClose,
}: LabSituation & { onClose: () => void }) {
  const { top, bottom } = useSafeAreaInsets();
  const panel = useRef<View>(null);
  // The hook gets the ref of the dialog's outermost view, whose tabIndex of -1 lets it take focus
  // from code without becoming a stop for the Tab key.
  useFocusInside(panel);
  // Going back closes the panel and leaves the mode as it was.
  useBackPress(() => {
    onClose();
    return true;
  });
  const choose = (mode: LinguisticMode) => {
    // Pressing the mode that is already chosen only closes the panel, so the desk gets no needless
    // change. The change is not awaited either; the panel closes at once.
    if (mode !== settings.mode) void desk.changeSettings({ mode });
    onClose();
  };
  return (
    <View
      ref={panel}
      role="dialog"
      tabIndex={-1}
      style={[styles.panel, { paddingTop: top, paddingBottom: bottom }]}
    >
      <BottomSheetOrModalTitleRow title={SERVICE_MODE} onCancelPress={onClose} />
      <View role="radiogroup" aria-label={SERVICE_MODE} style={styles.options}>
        {(["translate", "dictate"] as const).map((mode) => {
          // Compared with the settings and not with a local choice, so the mark always shows the
          // mode in force.
          const isChosen = mode === settings.mode;
          return (
            <Pressable
              {...insideRing}
              key={mode}
              role="radio"
              aria-checked={isChosen}
              onPress={() => choose(mode)}
              style={({ pressed }) => [
                styles.option,
                isChosen && styles.chosen,
                pressed && styles.pressed,
              ]}
            >
              <AppTextBoldSecondary
                language="en"
                style={[styles.name, isChosen && styles.chosenName]}
              >
                {serviceModes[mode]}
              </AppTextBoldSecondary>
              {isChosen && <Check width={22} height={22} color={atomColors.T80LMRTealDark} />}
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

/**
 * Every option has a border of the same width and only its colour changes, so marking one moves
 * nothing. The name takes the free width, which puts the check mark at the far edge.
 */
const styles = StyleSheet.create({
  panel: { ...StyleSheet.absoluteFill, backgroundColor: atomColors.N10White },
  options: { ...pageColumn, gap: 12, paddingHorizontal: designSystemSizes.layout.gutter },
  option: {
    minHeight: 60,
    flexDirection: "row",
    alignItems: "center",
    paddingHorizontal: 20,
    borderWidth: 2,
    borderRadius: 16,
    borderColor: atomColors.N30Platinum,
  },
  chosen: { borderColor: atomColors.T80LMRTealDark, backgroundColor: atomColors.T10MintCream },
  pressed: { opacity: 0.8 },
  name: { flex: 1 },
  chosenName: { color: atomColors.T90Skobeloff },
});
