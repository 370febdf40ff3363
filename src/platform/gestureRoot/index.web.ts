/** Browsers need none, so that the first screen can come without the code for gestures. */
export { View as GestureRoot } from "react-native";
