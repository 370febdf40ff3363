import List from "lucide-react-native/icons/list";
import Mic from "lucide-react-native/icons/mic";
import Rocket from "lucide-react-native/icons/rocket";
import Shield from "lucide-react-native/icons/shield-check";

interface TabIconProps {
  focused: boolean;
  color: string;
  size: number;
}

export const tabIcons = {
  microphone: ({ focused, color, size }: TabIconProps) => (
    <Mic width={size} height={size} color={color} fill={focused ? color : "none"} />
  ),
  rocket: ({ color, size }: TabIconProps) => <Rocket width={size} height={size} color={color} />,
  shield: ({ color, size }: TabIconProps) => <Shield width={size} height={size} color={color} />,
  list: ({ color, size }: TabIconProps) => <List width={size} height={size} color={color} />,
};
