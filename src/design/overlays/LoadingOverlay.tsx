import { type ReactNode, useEffect, useRef, useState } from "react";
import { ActivityIndicator, StyleSheet, View } from "react-native";
import { theme } from "#/design/tokens/theme";
import { useAppText } from "#/texts/appText";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { useBackPress } from "./useBackPress";
import { useInertSiblings } from "./inert";

/** Shorter waits show no spinner, which would only flash. */
const CALM_MS = 300;
/** After this time the user can close the overlay. */
const LONGEST_LOCK_MS = 8000;

interface LoadingOverlayProps {
  transparent?: boolean;
  /** Takes its own place in the layout instead of covering its parent. */
  relative?: boolean;
  /** Nothing shows yet, but nothing below can be touched. */
  unseen?: boolean;
  children?: ReactNode;
}

export function LoadingOverlay({
  transparent = false,
  relative = false,
  unseen = false,
  children,
}: LoadingOverlayProps) {
  const layer = useRef<View>(null);
  const label = useAppText("loadingOverlay");
  useInertSiblings(layer, !relative);
  return (
    <View
      ref={layer}
      accessibilityViewIsModal={!relative}
      style={[
        styles.overlay,
        !relative && StyleSheet.absoluteFill,
        !transparent && !unseen && styles.dim,
      ]}
    >
      {unseen ? null : (
        // Not the whole layer: what stands inside a progress bar is hidden from screen readers.
        <ActivityIndicator size="large" color={theme.primary} aria-label={label} aria-busy />
      )}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  overlay: { zIndex: 999, justifyContent: "center", alignItems: "center", gap: 24 },
  dim: { backgroundColor: theme.transparentColors.gray3Transparent },
});

export function useHasWaited(ms: number): boolean {
  const [hasWaited, setHasWaited] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setHasWaited(true), ms);
    return () => clearTimeout(timer);
  }, [ms]);
  return hasWaited;
}

/** Whether the wait has lasted so long that a way out should be offered. */
export const useIsLongWait = (): boolean => useHasWaited(LONGEST_LOCK_MS);

/** Covers the whole app while something must end first. After a while it can be closed; what it covers goes on. */
export function LoadingCover({ onClose }: { onClose: () => void }) {
  const close = useAppText("accessibility_close");
  const isNoticed = useHasWaited(CALM_MS);
  const isClosable = useIsLongWait();
  // What it covers can't be left by the back key either: its end would lead away from another screen.
  useBackPress(() => {
    if (isClosable) onClose();
    return true;
  });
  return (
    <LoadingOverlay unseen={!isNoticed}>
      {isClosable ? <CallToActionButton text={close} onPress={onClose} /> : null}
    </LoadingOverlay>
  );
}
