import { EmptyResultPicture } from "#/design/pictures/EmptyResultPicture";
import { EmptyState } from "./EmptyState";

export function NoItemsFound({ message }: { message?: string }) {
  return <EmptyState picture={<EmptyResultPicture />} title={message} />;
}
