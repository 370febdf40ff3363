/** For controls that reach an edge or another one: the keyboard's ring stands inside, where nothing cuts it. */
export const insideRing = { dataSet: { ring: "inside" } } as object;
