/*
 * Turns a two-finger pinch into a text scale between 1 and 3. The view claims the touch once
 * exactly two fingers are down; the grant, or the first two-finger move without a start, stores
 * the distance and scale to measure from. Later moves set the scale from that start. When no
 * two-finger distance is left the start is forgotten, but the scale stays, so the next pinch goes
 * on from it.
 */
import { useRef, useState } from "react";
import type { GestureResponderEvent, ViewProps } from "react-native";

const LARGEST = 3;

/** Between two fingers; 0 for any other number of them. */
function distanceOf({ nativeEvent: { touches } }: GestureResponderEvent): number {
  const [one, other] = touches;
  if (touches.length !== 2 || !one || !other) return 0;
  return Math.hypot(one.pageX - other.pageX, one.pageY - other.pageY);
}

/** Two fingers on a view make its text larger. What scrolls around it can't take them away meanwhile. */
export function usePinchedScale() {
  const [scale, setScale] = useState(1);
  const start = useRef<{ distance: number; scale: number }>(undefined);
  const begin = (event: GestureResponderEvent) => {
    const distance = distanceOf(event);
    start.current = distance > 0 ? { distance, scale } : undefined;
  };
  const end = () => {
    start.current = undefined;
  };
  const claims = (event: GestureResponderEvent) => distanceOf(event) > 0;
  const touches = {
    onStartShouldSetResponderCapture: claims,
    onMoveShouldSetResponderCapture: claims,
    onResponderGrant: begin,
    // Measured from the fixed start, not from the last move: fingers that began 100 apart at scale
    // 1.5 give 2.4 at 160, and at 250 the 3.75 is held at 3.
    onResponderMove: (event) => {
      const distance = distanceOf(event);
      if (distance === 0) end();
      else if (!start.current) begin(event);
      else
        setScale(
          Math.min(LARGEST, Math.max(1, (start.current.scale * distance) / start.current.distance)),
        );
    },
    onResponderEnd: (event) => {
      if (distanceOf(event) === 0) end();
    },
    onResponderRelease: end,
    onResponderTerminate: end,
    onResponderTerminationRequest: () => start.current === undefined,
  } satisfies ViewProps;
  return { scale, touches };
}
