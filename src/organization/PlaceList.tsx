import { useState } from "react";
import { GenericSelector, type GenericSelectorProps } from "#/design/inputs/GenericSelector";
import { foldText } from "#/texts/foldText";
import { useAppText } from "#/texts/appText";
import type { Id } from "#/services/records";

type PlaceListProps<Place extends { id: Id }> = Omit<
  GenericSelectorProps<Place>,
  "listItems" | "searchTerm" | "setSearchTerm" | "searchResultsHeader"
> & { places: Place[] };

/** Organizations or clinics to choose from, found by any part of their name. */
export function PlaceList<Place extends { id: Id }>({ places, ...props }: PlaceListProps<Place>) {
  const [searchTerm, setSearchTerm] = useState("");
  const wanted = foldText(searchTerm.trim());
  const found = places.filter((place) => foldText(props.getItemName(place)).includes(wanted));
  return (
    <GenericSelector
      {...props}
      listItems={found}
      searchTerm={searchTerm}
      setSearchTerm={setSearchTerm}
      searchResultsHeader={useAppText("search_resultsHeader")}
    />
  );
}
