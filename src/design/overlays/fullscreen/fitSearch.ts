const STEP = 0.02;
const ROUNDING = 1e-9;

/** Largest first: the full size, then smaller by a step each, down to the smallest that is allowed. */
export function fitFactors(smallest: number): number[] {
  const steps = Math.ceil((1 - smallest) / STEP - ROUNDING);
  return Array.from({ length: steps + 1 }, (_, step) => Math.max(smallest, 1 - step * STEP));
}

/** The part of the factors that the answer lies in. */
interface FitSearch {
  first: number;
  last: number;
}

export const beginFitSearch = (factors: number[]): FitSearch => ({
  first: 0,
  last: factors.length - 1,
});
export const isFitFound = ({ first, last }: FitSearch): boolean => first === last;
export const factorToTry = ({ first, last }: FitSearch): number => Math.floor((first + last) / 2);

/** What fits at one size fits at every smaller one, so each answer halves what is left. */
export function narrowFitSearch(search: FitSearch, fits: boolean): FitSearch {
  const tried = factorToTry(search);
  return fits ? { ...search, last: tried } : { ...search, first: tried + 1 };
}

/** The largest factor at which the text fits, or the smallest one if it fits at none. */
export function largestFit(smallest: number, fits: (factor: number) => boolean): number {
  const factors = fitFactors(smallest);
  let search = beginFitSearch(factors);
  while (!isFitFound(search)) search = narrowFitSearch(search, fits(factors[factorToTry(search)]!));
  return factors[search.first]!;
}
