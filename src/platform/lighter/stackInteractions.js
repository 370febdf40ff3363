// The original takes the whole of React Native to look for this one.
export { InteractionManager } from "react-native";
