type Data = Record<string, unknown>;

/** Compares JSON data. Unchanged lists aren't stored again, so that memoised selectors keep their results. */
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
  // An undefined field is missing once the data has been saved.
  return (
    Object.keys(one).every((key) => sameData(one[key], other[key])) &&
    Object.keys(other).every((key) => Object.hasOwn(one, key) || other[key] === undefined)
  );
}
