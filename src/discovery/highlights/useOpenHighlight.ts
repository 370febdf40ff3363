import { useNavigation } from "@react-navigation/native";
import { openContentGroup } from "#/content/groups/openContentGroup";
import type { AppNavigation } from "#/routes/params";
import type { ContentHighlight } from "#/services/records";
import { useOpenDiscoveryScreen } from "../useOpenDiscoveryScreen";

/** Returns a function that opens a highlight's content. */
export function useOpenHighlight() {
  const navigation = useNavigation<AppNavigation>();
  const openScreen = useOpenDiscoveryScreen();
  return ({ id, contentType, contentGroup, language }: ContentHighlight) => {
    if (contentType === "ContentGroup" && contentGroup) openContentGroup(navigation, contentGroup);
    if (contentType === "Language" && language)
      openScreen("TargetLanguageSelector", { newLanguageId: language.id });
    if (contentType === "Phrases") openScreen("NewPhrases", { highlightId: id });
  };
}
