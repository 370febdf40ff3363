import "#/design/browserPage";
import { useLayoutEffect, useRef, type Ref } from "react";
import { StyleSheet, Text, type TextProps, type TextStyle } from "react-native";

type Props = TextProps & { ref?: Ref<Text> };

/** As on phones, a word that is wider than its place breaks instead of pushing the place open. */
const breaking = { wordWrap: "anywhere" } as TextStyle;
/** Never wider than its place: else it would take a long word for one that fits. */
const whole = { wordWrap: "normal", minWidth: 0, maxWidth: "100%" } as TextStyle;

export function FittingText({ adjustsFontSizeToFit, minimumFontScale, style, ...props }: Props) {
  return adjustsFontSizeToFit ? (
    <ShrinkingText {...props} style={[whole, style]} minimumFontScale={minimumFontScale} />
  ) : (
    <Text {...props} style={[breaking, style]} />
  );
}

function ShrinkingText({ minimumFontScale = 0.5, ref, ...props }: Props) {
  const own = useRef<Text>(null);
  const { fontSize = 14, lineHeight } = StyleSheet.flatten(props.style) ?? {};

  // After every drawing, since texts, sizes and neighbours all change the room there is.
  useLayoutEffect(() => {
    const element = own.current as unknown as HTMLElement | null;
    if (!element) return;
    const fit = () => shrinkToFit(element, fontSize, lineHeight, minimumFontScale);
    fit();
    const surroundings = new ResizeObserver(fit);
    if (element.parentElement) surroundings.observe(element.parentElement);
    document.fonts?.addEventListener("loadingdone", fit);
    return () => {
      surroundings.disconnect();
      document.fonts?.removeEventListener("loadingdone", fit);
    };
  });

  return (
    <Text
      {...props}
      ref={(text) => {
        own.current = text;
        if (typeof ref === "function") ref(text);
        else if (ref) ref.current = text;
      }}
    />
  );
}

/** Below this size in pixels a long word is rather broken than shrunk further. */
const SMALLEST_WHOLE_WORD = 13;

/** Finds the largest size at which no line is cut and, where that is possible, no word is broken. */
function shrinkToFit(
  element: HTMLElement,
  fontSize: number,
  lineHeight: number | undefined,
  smallest: number,
) {
  // Only what changes: after every writing the browser lays the whole page out anew to tell a size.
  const set = (name: "fontSize" | "lineHeight" | "overflowWrap", value: string) => {
    if (element.style[name] !== value) element.style[name] = value;
  };
  const fits = (scale: number) => {
    set("fontSize", `${fontSize * scale}px`);
    if (lineHeight) set("lineHeight", `${lineHeight * scale}px`);
    return (
      element.scrollWidth <= element.clientWidth && element.scrollHeight <= element.clientHeight + 1
    );
  };
  set("overflowWrap", "normal");
  if (fits(1)) return;
  const isOneLine = getComputedStyle(element).whiteSpace === "nowrap";
  let [low, high] = [smallest, 1];
  if (!isOneLine) {
    const smallestWhole = Math.min(smallest, SMALLEST_WHOLE_WORD / fontSize);
    if (fits(smallestWhole)) low = smallestWhole;
    else {
      set("overflowWrap", "anywhere");
      if (fits(1)) return;
    }
  }
  for (let round = 0; round < 6; round++) {
    const middle = (low + high) / 2;
    if (fits(middle)) low = middle;
    else high = middle;
  }
  // The browser tells whole pixels, and for a part of one too many it would cut the last letters off.
  fits(low * 0.99);
}
