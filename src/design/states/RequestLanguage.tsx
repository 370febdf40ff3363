import {
  useNavigation,
  useRoute,
  type NavigationProp,
  type ParamListBase,
} from "@react-navigation/native";
import { View } from "react-native";
import { useAppText } from "#/texts/appText";
import { EmptyStateLink, EmptyStateText } from "./EmptyState";

/** Leads to the form in which a missing language is asked for, and from there back here. */
export function RequestLanguage() {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { name } = useRoute();
  const text = useAppText("languageSelector_emptyStateBody");
  const link = useAppText("languageSelector_emptyStateLink");
  return (
    <View>
      <EmptyStateText>{text}</EmptyStateText>
      <EmptyStateLink
        onPress={() =>
          navigation.navigate("Feedback", { selectedType: "LANGUAGE_REQUEST", sourceScene: name })
        }
      >
        {link}
      </EmptyStateLink>
    </View>
  );
}
