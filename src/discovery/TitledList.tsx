import { ContentListView, type ContentListViewProps } from "#/content/groups/ContentListView";
import { PageTitle } from "#/design/page/PageTitle";

/** The complete list for a section of the feed, which shows only the first items. */
export function TitledList<Item>({
  title,
  ...list
}: ContentListViewProps<Item> & { title: string }) {
  return (
    <ContentListView
      header={
        <PageTitle edgeToEdge marginBottom={0}>
          {title}
        </PageTitle>
      }
      edgeSpacingTop={12}
      {...list}
    />
  );
}
