import { View } from "react-native";

/** A row's place in a list. */
export const ListCell = View;
