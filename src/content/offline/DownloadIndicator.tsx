import CircleArrowDown from "lucide-react-native/icons/circle-arrow-down";
import Download from "lucide-react-native/icons/download";
import { useEffect } from "react";
import { StyleSheet, View } from "react-native";
import Animated, {
  cancelAnimation,
  Easing,
  interpolateColor,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from "react-native-reanimated";
import { atomColors } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";
import type { OfflineStatus } from "./offlineStatus";

interface DownloadIndicatorProps {
  offlineStatus: OfflineStatus;
  isSelected: boolean;
  size: number;
  pressed?: boolean;
}

/** Shows whether a language is on the device (filled), is being downloaded (turning) or waits (pulsing). */
export function DownloadIndicator({
  offlineStatus,
  isSelected,
  size,
  pressed,
}: DownloadIndicatorProps) {
  const color = pressed ? atomColors.T90Skobeloff : theme.primary;
  if (offlineStatus.isDownloaded)
    return <CircleArrowDown width={size} height={size} color={atomColors.N10White} fill={color} />;
  if (offlineStatus.isDownloading) return <Turning size={size} color={color} />;
  if (offlineStatus.isWaiting) {
    return (
      <Pulsing
        size={size}
        color={color}
        pulseColor={isSelected ? atomColors.T40OceanGreen : atomColors.N50Silver}
      />
    );
  }
  return offlineStatus.isDownloadable ? (
    <Download width={size} height={size} color={color} />
  ) : null;
}

function Turning({ size, color }: { size: number; color: string }) {
  const turn = useSharedValue(0);
  useEffect(() => {
    turn.value = withRepeat(withTiming(360, { duration: 900, easing: Easing.linear }), -1);
    return () => cancelAnimation(turn);
  }, [turn]);
  const turning = useAnimatedStyle(() => ({ transform: [{ rotate: `${turn.value}deg` }] }));
  return (
    <View style={[styles.frame, { width: size, height: size }]}>
      <Animated.View
        style={[
          styles.ring,
          { borderRadius: size / 2, borderColor: color, opacity: 0.8 },
          styles.open,
          turning,
        ]}
      />
      <View style={[styles.square, squareSize(size), { backgroundColor: color }]} />
    </View>
  );
}

function Pulsing({ size, color, pulseColor }: { size: number; color: string; pulseColor: string }) {
  const pulse = useSharedValue(0);
  useEffect(() => {
    pulse.value = withRepeat(withTiming(1, { duration: 600 }), -1, true);
    return () => cancelAnimation(pulse);
  }, [pulse]);
  const pulsing = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(pulse.value, [0, 1], [color, pulseColor]),
  }));
  return (
    <View style={[styles.frame, { width: size, height: size }]}>
      <View style={[styles.ring, { borderRadius: size / 2, borderColor: color, opacity: 0.7 }]} />
      <Animated.View style={[styles.square, squareSize(size), pulsing]} />
    </View>
  );
}

const squareSize = (size: number) => ({ width: size / 2.2, height: size / 2.2 });

const styles = StyleSheet.create({
  frame: { alignItems: "center", justifyContent: "center" },
  ring: { ...StyleSheet.absoluteFill, borderWidth: 2 },
  open: { borderRightColor: "transparent" },
  square: { borderRadius: 2 },
});
