import { Image } from "react-native";
import type { Icon } from "#/design/icons/Icon";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { builtInImages } from "./imageNames";
import { SvgImage } from "./SvgImage";

export interface AppImageProps {
  /** A built-in picture's name, or the address of a drawing or a bitmap. */
  name?: string | null;
  size?: number;
  tintColor?: string;
  /** Callers fall back to a default name here. */
  onError?: (error: unknown) => void;
}

function builtInImage(name: string): Icon | undefined {
  return Object.hasOwn(builtInImages, name)
    ? builtInImages[name as keyof typeof builtInImages]
    : undefined;
}

export function AppImage({ name, size = 35, tintColor, onError }: AppImageProps) {
  if (!name) return null;
  const BuiltIn = builtInImage(name);
  if (BuiltIn) return <BuiltIn width={size} height={size} color={tintColor} />;
  if (name.endsWith(".svg"))
    return <SvgImage uri={name} width={size} height={size} color={tintColor} onError={onError} />;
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
