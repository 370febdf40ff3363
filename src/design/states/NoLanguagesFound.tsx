import { EmptyResultPicture } from "#/design/pictures/EmptyResultPicture";
import { useAppText } from "#/texts/appText";
import { EmptyState } from "./EmptyState";
import { RequestLanguage } from "./RequestLanguage";

export function NoLanguagesFound({
  hideLanguageRequest = false,
}: {
  hideLanguageRequest?: boolean;
}) {
  const header = useAppText("languageSelector_emptyStateHeader");
  return (
    <EmptyState picture={<EmptyResultPicture />} title={header}>
      {hideLanguageRequest ? null : <RequestLanguage />}
    </EmptyState>
  );
}
