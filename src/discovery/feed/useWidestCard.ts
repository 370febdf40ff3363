import { useMediaQueries } from "#/design/text/useMediaQueries";
import { designSystemSizes } from "#/design/tokens/sizes";

/** A card of a strip never fills more than the screen between its margins. */
export function useWidestCard(): number {
  const { width } = useMediaQueries();
  return Math.max(0, Math.min(400, width - 2 * designSystemSizes.layout.gutter));
}
