import { Platform, type ViewStyle } from "react-native";

const web = {
  one: "0px 0px 0px rgba(0, 0, 0, 0.12), 0px 1px 1px rgba(0, 0, 0, 0.14), 0px 2px 1px -1px rgba(0, 0, 0, 0.2)",
  two: "0px 1px 3px rgba(0, 0, 0, 0.12), 0px 2px 2px rgba(0, 0, 0, 0.14), 0px 3px 1px -2px rgba(0, 0, 0, 0.2)",
  four: "0px 1px 8px rgba(0, 0, 0, 0.12), 0px 4px 5px rgba(0, 0, 0, 0.14), 0px 2px 4px -1px rgba(0, 0, 0, 0.2)",
  eight:
    "0px 2px 16px 1px rgba(0, 0, 0, 0.12), 0px 8px 10px 1px rgba(0, 0, 0, 0.14), 0px 5px 5px -3px rgba(0, 0, 0, 0.2)",
  sixteen:
    "0px 6px 28px 5px rgba(0, 0, 0, 0.12), 0px 16px 24px 2px rgba(0, 0, 0, 0.14), 0px 8px 10px -5px rgba(0, 0, 0, 0.2)",
};

/** Each platform draws elevation in its own way: a blurred shadow, an elevation, or a box shadow. */
function shadow(
  elevation: number,
  height: number,
  opacity: number,
  radius: number,
  boxShadow: string,
): ViewStyle {
  return (
    Platform.select<ViewStyle>({
      ios: {
        shadowColor: "#000",
        shadowOffset: { width: 0, height },
        shadowOpacity: opacity,
        shadowRadius: radius,
      },
      android: { elevation },
      web: { boxShadow },
    }) ?? {}
  );
}

export const atomShadows = {
  one: shadow(1, 1, 0.18, 1, web.one),
  two: shadow(2, 1, 0.2, 1.41, web.two),
  three: shadow(3, 1, 0.22, 2.22, web.four),
  four: shadow(4, 2, 0.23, 2.62, web.four),
  eight: shadow(8, 4, 0.3, 4.65, web.eight),
  sixteen: shadow(16, 8, 0.44, 10.32, web.sixteen),
};
