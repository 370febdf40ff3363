/*
 * Wraps an item's handle in an adjustable control, so that the swipes which change a slider's
 * value move the item instead. One step is one place in the list, whatever the number of columns.
 */
import { type AccessibilityActionEvent, View } from "react-native";
import type { MoveControlProps } from "./moveControlProps";

/** Lets screen readers move an item up and down a list. */
export function MoveControl(props: MoveControlProps) {
  const { label, place, onPress, style, children } = props;
  // "activate" is offered only with `onPress`, and whatever isn't a step is taken as a press.
  const act = ({ nativeEvent }: AccessibilityActionEvent) => {
    if (nativeEvent.actionName === "increment") place.move(1);
    else if (nativeEvent.actionName === "decrement") place.move(-1);
    else onPress?.();
  };
  return (
    <View
      accessible
      accessibilityRole="adjustable"
      accessibilityLabel={label}
      accessibilityValue={{ text: `${place.position} / ${place.count}` }}
      accessibilityState={{ disabled: place.disabled }}
      accessibilityActions={[
        { name: "increment" },
        { name: "decrement" },
        ...(onPress ? [{ name: "activate" }] : []),
      ]}
      onAccessibilityAction={act}
      style={style}
    >
      {children}
    </View>
  );
}
