import type { ScrollView, View } from "react-native";

const MARGIN = 16;

/** Scrolls on from `offset` just far enough to show the lower end of a view. */
export function reveal(view: View, scroll: ScrollView | null, offset: number): void {
  scroll?.getNativeScrollRef()?.measureInWindow((_frameX, frameTop, _frameWidth, frameHeight) => {
    view.measureInWindow((_x, top, _width, height) => {
      const hidden = top + height - (frameTop + frameHeight);
      if (hidden > 0) scroll.scrollTo({ y: offset + hidden + MARGIN });
    });
  });
}
