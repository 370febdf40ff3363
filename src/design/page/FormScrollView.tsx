import { createContext, useCallback, useContext, useEffect, useRef } from "react";
import { ScrollView, type ScrollViewProps, View, type ViewProps } from "react-native";
import { keyboard } from "#/platform/keyboard";
import { target } from "#/platform/target";
import { reveal } from "./reveal";

const Reveal = createContext<(view: View) => void>((view) => reveal(view, null, 0));

/** The scrolling part of a form. Its controls take presses while the keyboard is open. */
export function FormScrollView({ onScroll, ...props }: ScrollViewProps) {
  const scroll = useRef<ScrollView>(null);
  const offset = useRef(0);
  const field = useRef<View | null>(null);
  const revealHere = useCallback((view: View) => reveal(view, scroll.current, offset.current), []);

  // Android and browsers do so by themselves.
  useEffect(() => {
    if (target !== "ios") return undefined;
    return keyboard.subscribe({ onDidShow: () => field.current && revealHere(field.current) });
  }, [revealHere]);

  return (
    <Reveal value={revealHere}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={16}
        {...props}
        ref={scroll}
        onFocus={(event) => {
          field.current = event.target as unknown as View;
        }}
        onBlur={() => {
          field.current = null;
        }}
        onScroll={(event) => {
          offset.current = event.nativeEvent.contentOffset.y;
          onScroll?.(event);
        }}
      />
    </Reveal>
  );
}

interface FormAnswerProps extends Omit<ViewProps, "onLayout"> {
  /** Nothing went wrong yet: no reason to move the form away under the user's hand. */
  isHint?: boolean;
}

/** Holds a form's error message and scrolls it into view, since the keyboard or a low window may hide it. */
export function FormAnswer({ isHint = false, ...props }: FormAnswerProps) {
  const revealHere = useContext(Reveal);
  const view = useRef<View>(null);
  const lastHeight = useRef(0);
  useEffect(() => {
    // An open hint has become the answer.
    if (!isHint && lastHeight.current > 0 && view.current) revealHere(view.current);
  }, [isHint, revealHere]);
  return (
    <View
      {...props}
      ref={view}
      onLayout={({ nativeEvent }) => {
        const { height } = nativeEvent.layout;
        if (!isHint && height > lastHeight.current && view.current) revealHere(view.current);
        lastHeight.current = height;
      }}
    />
  );
}
