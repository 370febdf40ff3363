/*
 * Keeps an empty strip, 20 high, in the handle's place.
 */
import { View } from "react-native";

export function BottomSheetHandleSpacer() {
  return <View style={{ width: "100%", height: 20 }} />;
}
