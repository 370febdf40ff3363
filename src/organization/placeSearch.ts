/** The places whose name holds the term, in their order. Blanks around the term don't count. */
export function filterByName<Place>(
  places: Place[],
  searchTerm: string,
  getName: (place: Place) => string,
): Place[] {
  const term = searchTerm.trim().toLocaleLowerCase();
  return term
    ? places.filter((place) => getName(place).toLocaleLowerCase().includes(term))
    : places;
}
