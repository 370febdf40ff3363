import { SvgUri } from "react-native-svg";
import type { SvgImageProps } from "./SvgImageProps";

/** A drawing fetched from an address. Given another one, the package would go on showing the former until it has come. */
export function SvgImage({ uri, width, height, color, onError }: SvgImageProps) {
  return (
    <SvgUri key={uri} uri={uri} width={width} height={height} color={color} onError={onError} />
  );
}
