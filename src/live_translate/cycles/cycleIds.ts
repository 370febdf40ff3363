/** Starts a new exchange. Each further screen of the exchange takes the next id. */
export const createLiveTranslateCycleId = (): number => Date.now();

export const getNextLiveTranslateCycleId = (previous?: number): number =>
  previous === undefined ? createLiveTranslateCycleId() : previous + 1;

/** Ids are times in milliseconds. Two exchanges begin more than a second apart, and none has 1000 screens. */
export const isSameExchange = (id: number, other: number | undefined): boolean =>
  other !== undefined && Math.abs(id - other) < 1000;
