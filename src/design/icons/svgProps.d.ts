import type { ColorValue, ViewProps } from "react-native";

// The drawing package leaves these out of its types for the browser, and the icons build on them.
declare module "react-native-svg" {
  interface SvgProps extends ViewProps {
    width?: number | string;
    height?: number | string;
    viewBox?: string;
    color?: ColorValue;
    fill?: ColorValue;
    fillOpacity?: number | string;
    stroke?: ColorValue;
    strokeWidth?: number | string;
    opacity?: number | string;
  }
}
