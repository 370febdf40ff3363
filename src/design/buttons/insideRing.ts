/** For controls at an edge or next to another one: draws the focus ring inside, where it isn't cut off. */
export const insideRing = { dataSet: { ring: "inside" } } as object;
