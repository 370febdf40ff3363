import type { ComponentType } from "react";

export interface IconProps {
  width?: number;
  height?: number;
  color?: string;
  strokeWidth?: number;
}

/** Any drawing that takes its size and colour from its caller. */
export type Icon = ComponentType<IconProps>;
