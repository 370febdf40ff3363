import { useState } from "react";
import { AppImage } from "#/design/images/AppImage";

interface ListIconProps {
  /** A built-in picture's name or an address. */
  image?: string;
  size: number;
  color: string;
}

/** A list's icon, or the default one if it has none or its own can't be loaded. */
export function ListIcon({ image, size, color }: ListIconProps) {
  const [failedImage, setFailedImage] = useState<string>();
  return (
    <AppImage
      name={image && image !== failedImage ? image : "PLAYLIST"}
      size={size}
      tintColor={color}
      onError={() => setFailedImage(image)}
    />
  );
}
