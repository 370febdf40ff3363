import { ContentGroupListRow } from "#/content/groups/ContentGroupListRow";
import { ContentListView } from "#/content/groups/ContentListView";
import { PageTitle } from "#/design/page/PageTitle";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { selectSquareCardGroups } from "./feedGroups";

/** All selected collections, those beyond the feed's few cards too. */
export function SquareCardCarousel() {
  const title = useAppText("squareCardCarousel_title");
  return (
    <ContentListView
      header={
        <PageTitle edgeToEdge marginBottom={0}>
          {title}
        </PageTitle>
      }
      edgeSpacingTop={12}
      contentContainerStyle={{ paddingTop: 24 }}
      data={useAppSelector(selectSquareCardGroups)}
      keyExtractor={({ id }) => String(id)}
      renderItem={({ item }) => <ContentGroupListRow contentGroup={item} />}
    />
  );
}
