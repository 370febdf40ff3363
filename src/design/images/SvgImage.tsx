import { SvgUri } from "react-native-svg";
import type { SvgImageProps } from "./SvgImageProps";

/** A drawing fetched from an address. */
export function SvgImage({ uri, width, height, color, onError }: SvgImageProps) {
  return <SvgUri uri={uri} width={width} height={height} color={color} onError={onError} />;
}
