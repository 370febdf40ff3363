import { PressableIcon, type PressableIconProps } from "#/design/buttons/PressableIcon";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import {
  type InteractiveAnimationProps,
  InteractiveAnimationWrapper,
} from "./InteractiveAnimationWrapper";

type PressableAnimatedIconProps = Omit<PressableIconProps, "children"> &
  Omit<InteractiveAnimationProps, "pressed" | "width" | "style">;

/** An icon button that plays an animation when it is switched on. */
export function PressableAnimatedIcon({
  source,
  isActive,
  InactiveFallbackIllustration,
  ActiveFallbackIllustration,
  animationScale,
  speed,
  ...button
}: PressableAnimatedIconProps) {
  return (
    <PressableIcon {...button}>
      {({ pressed }) => (
        <InteractiveAnimationWrapper
          source={source}
          isActive={isActive}
          pressed={pressed}
          InactiveFallbackIllustration={InactiveFallbackIllustration}
          ActiveFallbackIllustration={ActiveFallbackIllustration}
          animationScale={animationScale}
          speed={speed}
          width={MIN_PRESSABLE_SIZE}
        />
      )}
    </PressableIcon>
  );
}
