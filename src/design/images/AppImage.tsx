/*
 * Draws a picture from a single string: a component for a built-in name, a fetched drawing for an
 * address ending in ".svg", and a bitmap for other http or file addresses.
 */
import { Image } from "react-native";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { builtInImages, type ImageName } from "./imageNames";
import { SvgImage } from "./SvgImage";

interface AppImageProps {
  /** A built-in picture's name, or the address of a drawing or a bitmap. */
  name?: string | null;
  size?: number;
  tintColor?: string;
  /** Callers fall back to a default name here. */
  onError?: (error: unknown) => void;
}

function isBuiltIn(name: string): name is ImageName {
  // Looks at own keys only, so that a name like "toString" isn't found on the prototype.
  return Object.hasOwn(builtInImages, name);
}

export function AppImage({ name, size = 35, tintColor, onError }: AppImageProps) {
  if (!name) return null;
  if (isBuiltIn(name)) {
    const Drawing = builtInImages[name];
    return <Drawing width={size} height={size} color={tintColor} />;
  }
  if (name.endsWith(".svg"))
    return <SvgImage uri={name} width={size} height={size} color={tintColor} onError={onError} />;
  // An unknown name ends here and draws nothing, without a call of `onError`.
  if (!/^(http|file)/.test(name)) return null;
  return (
    <Image
      {...hiddenFromScreenreadersProps}
      source={{ uri: name }}
      resizeMode="contain"
      style={{ width: size, height: size, tintColor }}
      onError={({ nativeEvent }) => onError?.(nativeEvent.error)}
    />
  );
}
