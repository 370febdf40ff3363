import { useWindowDimensions } from "react-native";

interface MediaQueries {
  width: number;
  height: number;
  isTablet: boolean;
  isLargeScreen: boolean;
  /** What opens as a bottom sheet on phones opens as a centred modal here. */
  isModalScreen: boolean;
  isTinyScreen: boolean;
  isGiantScreen: boolean;
  isLandscape: boolean;
  /** A phone held sideways: what usually lies above each other has no room there. */
  isLowScreen: boolean;
}

export function useMediaQueries(): MediaQueries {
  const { width, height } = useWindowDimensions();
  const isTablet = width > 700;
  return {
    width,
    height,
    isTablet,
    isLargeScreen: isTablet,
    isModalScreen: isTablet,
    isTinyScreen: width <= 320,
    isGiantScreen: width > 900,
    isLandscape: width > height,
    isLowScreen: width > height && height < 500,
  };
}
