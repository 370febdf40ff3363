import { useEffect, useEffectEvent } from "react";
import { Pressable, StyleSheet } from "react-native";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { atomColors } from "#/design/tokens/atomColors";
import { useAppText } from "#/texts/appText";
import { alertGeneral } from "#/texts/generalAlert";
import { useHasWaited } from "./LoadingOverlay";
import { useBackPress } from "./useBackPress";

/** Before that nothing shows, and the second of two hasty presses does nothing. */
const CALM_MS = 300;

/** On a dead line the code may never come. */
const LONGEST_WAIT_MS = 10_000;

/** Stands in for a menu or sheet whose code is being loaded. A press, the back key or a long wait gives it up. */
export function StillLoading({ onCancel }: { onCancel: () => void }) {
  const label = useAppText("accessibility_close");
  const isSlow = useHasWaited(CALM_MS);
  useBackPress(() => {
    onCancel();
    return true;
  });
  const giveUp = useEffectEvent(() => {
    onCancel();
    void alertGeneral();
  });
  useEffect(() => {
    const timer = setTimeout(() => giveUp(), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-busy
      disabled={!isSlow}
      onPress={onCancel}
      style={[styles.cover, isSlow && styles.dim]}
    >
      {isSlow && <ActivityIndicator size="large" color={atomColors.N10White} />}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  cover: {
    ...StyleSheet.absoluteFill,
    zIndex: 10,
    alignItems: "center",
    justifyContent: "center",
  },
  dim: { backgroundColor: `${atomColors.N100Black}80` },
});
