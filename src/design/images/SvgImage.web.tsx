import { useEffect, useState } from "react";
import type { SvgImageProps } from "./SvgImageProps";
import { colorDrawing } from "./colorDrawing";

/** Shown through an image element: there, a drawing can neither run scripts nor reach into the page. */
export function SvgImage({ uri, width, height, color, onError }: SvgImageProps) {
  const source = useColoredSource(uri, color);
  const [failed, setFailed] = useState<string>();
  // The browser would show that a picture is missing.
  const isShown = source !== undefined && source !== failed;
  return (
    <img
      src={source}
      alt=""
      aria-hidden
      draggable={false}
      width={width}
      height={height}
      style={{
        width,
        height,
        objectFit: "contain",
        flexShrink: 0,
        visibility: isShown ? undefined : "hidden",
      }}
      onError={(error) => {
        setFailed(source);
        onError?.(error);
      }}
    />
  );
}

/** An image element knows no current colour of the page, so the colour is written into the drawing. */
function useColoredSource(uri: string, color?: string): string | undefined {
  const [colored, setColored] = useState<{ uri: string; color: string; source: string }>();
  useEffect(() => {
    if (!color) return;
    let wanted = true;
    void colorDrawing(uri, color).then((source) => {
      if (wanted) setColored({ uri, color, source });
    });
    return () => {
      wanted = false;
    };
  }, [uri, color]);
  if (!color) return uri;
  return colored?.uri === uri && colored.color === color ? colored.source : undefined;
}
