/** A new exchange; each further screen of it takes the next number. */
export const createLiveTranslateCycleId = (): number => Date.now();

export const getNextLiveTranslateCycleId = (previous?: number): number =>
  previous === undefined ? createLiveTranslateCycleId() : previous + 1;

/** An exchange has fewer screens than milliseconds lie between the beginnings of two. */
export const isSameExchange = (id: number, other: number | undefined): boolean =>
  other !== undefined && Math.abs(id - other) < 1000;
