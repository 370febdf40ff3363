import { ContentListView, type ContentListViewProps } from "#/content/groups/ContentListView";
import { PageTitle } from "#/design/page/PageTitle";

/** A whole list of what the feed shows the first few of. */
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
