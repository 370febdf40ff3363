import { foldText } from "#/texts/foldText";

/** The places whose name holds the term, in their order. Blanks around the term don't count. */
export function filterByName<Place>(
  places: Place[],
  searchTerm: string,
  getName: (place: Place) => string,
): Place[] {
  const term = foldText(searchTerm.trim());
  return term ? places.filter((place) => foldText(getName(place)).includes(term)) : places;
}
