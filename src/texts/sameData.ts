type Data = Record<string, unknown>;

/** Compares plain JSON data, so that an unchanged answer keeps the stored lists and all that is memoised over them. */
export function sameData(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (typeof a !== "object" || typeof b !== "object" || !a || !b) return false;
  if (Array.isArray(a))
    return (
      Array.isArray(b) &&
      a.length === b.length &&
      a.every((entry, place) => sameData(entry, b[place]))
    );
  if (Array.isArray(b)) return false;
  const [one, other] = [a as Data, b as Data];
  // What is undefined isn't there any more once it has been stored.
  return (
    Object.keys(one).every((key) => sameData(one[key], other[key])) &&
    Object.keys(other).every((key) => Object.hasOwn(one, key) || other[key] === undefined)
  );
}
