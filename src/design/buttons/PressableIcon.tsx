/*
 * Wraps an icon in a round touch area that can be larger than the icon, and shifts that area so
 * that the icon can still line up with its surroundings. While work is under way, presses are
 * withheld and `useBusyState` supplies the matching accessibility props. `usePressOnce` also
 * ignores presses while a promise returned by `onPress` is pending.
 */
import { type ReactNode, useRef } from "react";
import {
  Pressable,
  type AccessibilityState,
  type StyleProp,
  type View,
  type ViewStyle,
} from "react-native";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { useBusyState } from "./useBusyState";
import { usePressOnce } from "./usePressOnce";

/** Which edge of the layout the icon itself lines up with; the touch area reaches beyond it. */
export enum PressAreaAlignment {
  Center,
  Left,
  Right,
}

export interface PressableIconProps {
  children: ReactNode | ((state: { pressed: boolean }) => ReactNode);
  /**
   * Used to compute the touch area and its shift; it doesn't resize `children`.
   */
  iconWidth: number;
  onPress?: () => unknown;
  accessibilityLabel?: string;
  accessibilityState?: AccessibilityState;
  style?: StyleProp<ViewStyle>;
  disabled?: boolean;
  /** What it began is under way: it ignores presses and keeps the focus. */
  busy?: boolean;
  /**
   * Unlike `busy`, this also replaces the icon with `component` while `loading` is true.
   */
  loadingComponent?: { loading: boolean; component: ReactNode };
  pressAreaAlignment?: PressAreaAlignment;
  /**
   * A minimum: an icon wider than this enlarges the area to its own width.
   */
  pressAreaSize?: number;
  testID?: string;
}

export function PressableIcon({
  children,
  iconWidth,
  onPress,
  accessibilityLabel,
  accessibilityState,
  style,
  disabled,
  busy = false,
  loadingComponent,
  pressAreaAlignment = PressAreaAlignment.Center,
  pressAreaSize = MIN_PRESSABLE_SIZE,
  testID,
}: PressableIconProps) {
  const loading = loadingComponent?.loading ?? false;
  const isWorking = busy || loading;
  const press = usePressOnce(isWorking ? undefined : onPress);
  const button = useRef<View>(null);
  // These props are spread after `aria-disabled` and `aria-busy`, so they override both where they
  // set them.
  const busyState = useBusyState(button, isWorking);
  const side = Math.max(pressAreaSize, iconWidth);
  // The empty space on either side of the icon. With an area of 48 and an icon of 24 it is 12, and
  // a left margin of -12 puts the icon's left edge where the area's edge would have been. It can't
  // be negative, since `side` is at least `iconWidth`.
  const surplus = (side - iconWidth) / 2;

  return (
    <Pressable
      ref={button}
      role="button"
      aria-label={accessibilityLabel}
      aria-disabled={disabled || accessibilityState?.disabled || undefined}
      aria-busy={accessibilityState?.busy || undefined}
      {...busyState}
      aria-selected={accessibilityState?.selected}
      aria-expanded={accessibilityState?.expanded}
      aria-checked={accessibilityState?.checked}
      disabled={disabled}
      onPress={press}
      testID={testID}
      style={[
        {
          width: side,
          height: side,
          alignItems: "center",
          justifyContent: "center",
          borderRadius: side / 2,
        },
        pressAreaAlignment === PressAreaAlignment.Left && { marginLeft: -surplus, marginRight: 0 },
        pressAreaAlignment === PressAreaAlignment.Right && { marginRight: -surplus, marginLeft: 0 },
        style,
      ]}
    >
      {(state) =>
        loading
          ? loadingComponent?.component
          : typeof children === "function"
            ? children(state)
            : children
      }
    </Pressable>
  );
}
