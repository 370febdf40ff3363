/*
 * Shows the groups that selectSquareCardGroups picks from the store under a title, as plain rows
 * instead of cards. The numeric ids are turned into strings, since list keys have to be strings.
 */
import { ContentGroupListRow } from "#/content/groups/ContentGroupListRow";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { TitledList } from "../TitledList";
import { selectSquareCardGroups } from "./feedGroups";

/** The complete list of selected collections. */
export function SquareCardCarousel() {
  return (
    <TitledList
      title={useAppText("squareCardCarousel_title")}
      contentContainerStyle={{ paddingTop: 24 }}
      data={useAppSelector(selectSquareCardGroups)}
      keyExtractor={({ id }) => String(id)}
      renderItem={({ item }) => <ContentGroupListRow contentGroup={item} />}
    />
  );
}
