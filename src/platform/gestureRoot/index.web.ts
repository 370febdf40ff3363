/** Not needed in browsers, which keeps the code for gestures out of the first load. */
export { View as GestureRoot } from "react-native";
