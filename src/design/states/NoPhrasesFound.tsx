import { useNavigation, type NavigationProp, type ParamListBase } from "@react-navigation/native";
import { EmptyResultPicture } from "#/design/pictures/EmptyResultPicture";
import { extractAppTextElements, fillPlaceholders, useAppText } from "#/texts/appText";
import { EmptyState, EmptyStateLink, EmptyStateText } from "./EmptyState";

interface NoPhrasesFoundProps {
  searchTerm: string;
  onlyNoResultText?: boolean;
}

export function NoPhrasesFound({ searchTerm, onlyNoResultText = false }: NoPhrasesFoundProps) {
  const header = useAppText("phraseSelector_noResultsHeader");
  return (
    // A function, since a search term may hold "$&".
    <EmptyState
      picture={<EmptyResultPicture />}
      title={fillPlaceholders(header, { search_term: searchTerm })}
    >
      {onlyNoResultText ? null : <RequestPhrase />}
    </EmptyState>
  );
}

function RequestPhrase() {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const body = useAppText("phraseSelector_noResultsBody");
  const requestPhrase = () =>
    navigation.navigate("Feedback", {
      selectedType: "PHRASE_REQUEST",
      sourceScene: "ActiveSearch",
    });
  return extractAppTextElements(body).map(({ text, type, typeOrder }) =>
    type === "Link" ? (
      <EmptyStateLink key={`${type}${typeOrder}`} onPress={requestPhrase}>
        {text}
      </EmptyStateLink>
    ) : (
      <EmptyStateText key={`${type}${typeOrder}`}>{text}</EmptyStateText>
    ),
  );
}
