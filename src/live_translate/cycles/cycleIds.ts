/** A new exchange; each further screen of it takes the next number. */
export const createLiveTranslateCycleId = (): number => Date.now();

export const getNextLiveTranslateCycleId = (previous?: number): number =>
  previous === undefined ? createLiveTranslateCycleId() : previous + 1;
