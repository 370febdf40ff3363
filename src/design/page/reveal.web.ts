import type { ScrollView, View } from "react-native";

/** The browser finds the way by itself, and knows what its keyboard covers. */
export function reveal(view: View, _scroll: ScrollView | null, _offset: number): void {
  const element = view as unknown as HTMLElement;
  element.style.scrollMarginBottom = "16px";
  element.scrollIntoView?.({ block: "nearest" });
}
