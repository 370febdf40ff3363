import type { Culture } from "../src/services/records";

/** English in place of a missing translation. The mark shows on the screen which text was used. */
export function marked(english: string, culture: Culture): string {
  return english === "" || culture === "en-US" ? english : `${english} [${culture}]`;
}
