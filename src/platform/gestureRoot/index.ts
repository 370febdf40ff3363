/** Every gesture on phones needs it around itself. */
export { GestureHandlerRootView as GestureRoot } from "react-native-gesture-handler";
