import { useMediaQueries } from "#/design/text/useMediaQueries";

/** The choice of a destination takes two fifths of a phone's screen, and more with large texts. */
export function useDestinationStepStyle() {
  const { height, isModalScreen } = useMediaQueries();
  return isModalScreen ? undefined : { minHeight: 0.4 * height };
}
