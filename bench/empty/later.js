import { format } from "date-fns";
import { GestureHandlerRootView } from "react-native-gesture-handler";
import Animated from "react-native-reanimated";

export const Frame = GestureHandlerRootView;
export const Moving = Animated.View;
export const today = format(new Date(), "EEEE");
