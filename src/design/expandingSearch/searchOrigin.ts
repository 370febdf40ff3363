import type { LayoutRectangle } from "react-native";
import type { SharedValue } from "react-native-reanimated";

/** Where in the window the search grows from. */
export interface SearchOrigin {
  /** The field or pill that was pressed. */
  pill: LayoutRectangle;
  /** The lower edge of the panel that holds it. */
  panelBottom: number;
  /** How far the pill will have moved when the search closes. */
  getExitOffset?: () => number;
}

/** How far the search is open, so that what lies below can fade, hide and hold still. */
export interface SearchPresentation {
  /** 0 closed, 1 open. */
  progress: SharedValue<number>;
  /** Open, or on its way. */
  active: boolean;
  transitioning: boolean;
  /** Blank space to add at the end, since the content stands higher meanwhile. */
  extraViewportHeight: number;
}

/** From the pill's rectangle to that of the field: by how much the field starts moved and scaled. */
export function getCapsuleStart(
  pill: LayoutRectangle | undefined,
  field: LayoutRectangle | undefined,
  searchTop: number,
) {
  if (!pill || !field) return { dx: 0, dy: 0, scaleX: 1, scaleY: 1, fieldX: 0, fieldY: 0 };
  return {
    dx: pill.x + pill.width / 2 - (field.x + field.width / 2),
    dy: pill.y + pill.height / 2 - searchTop - (field.y + field.height / 2),
    scaleX: field.width ? pill.width / field.width : 1,
    scaleY: field.height ? pill.height / field.height : 1,
    fieldX: pill.x - field.x,
    fieldY: pill.y - searchTop - field.y,
  };
}
