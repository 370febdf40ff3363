import "#/design/page";
import { useLayoutEffect, useRef, type Ref } from "react";
import { StyleSheet, Text, type TextProps } from "react-native";

type Props = TextProps & { ref?: Ref<Text> };

export function FittingText({ adjustsFontSizeToFit, minimumFontScale, ...props }: Props) {
  if (!adjustsFontSizeToFit) return <Text {...props} />;
  return <ShrinkingText {...props} minimumFontScale={minimumFontScale} />;
}

function ShrinkingText({ minimumFontScale = 0.4, ref, ...props }: Props) {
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

/** Tries the full size first, then halves the distance to the largest size at which no word and no line is cut. */
function shrinkToFit(
  element: HTMLElement,
  fontSize: number,
  lineHeight: number | undefined,
  smallest: number,
) {
  const fits = (scale: number) => {
    element.style.fontSize = `${fontSize * scale}px`;
    if (lineHeight) element.style.lineHeight = `${lineHeight * scale}px`;
    return (
      element.scrollWidth <= element.clientWidth && element.scrollHeight <= element.clientHeight + 1
    );
  };
  element.style.overflowWrap = "normal";
  if (!fits(1)) {
    let [low, high] = [smallest, 1];
    for (let round = 0; round < 6; round++) {
      const middle = (low + high) / 2;
      if (fits(middle)) low = middle;
      else high = middle;
    }
    fits(low);
  }
  element.style.overflowWrap = "";
}
