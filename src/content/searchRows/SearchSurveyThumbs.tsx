import ThumbsDown from "lucide-react-native/icons/thumbs-down";
import ThumbsUp from "lucide-react-native/icons/thumbs-up";
import { StyleSheet, View } from "react-native";
import type { SearchSurveyThumb } from "#/state/sheets";
import { useAppText } from "#/texts/appText";
import { PillIcon, PillIconColorProfile } from "./PillIcon";

interface SearchSurveyThumbsProps {
  chosen: SearchSurveyThumb | undefined;
  gap: number;
  onPress: (thumb: SearchSurveyThumb) => void;
}

export function SearchSurveyThumbs({ chosen, gap, onPress }: SearchSurveyThumbsProps) {
  return (
    <View style={[styles.thumbs, { gap }]}>
      <PillIcon
        icon={ThumbsDown}
        colorProfile={PillIconColorProfile.Secondary}
        selected={chosen === "negative"}
        accessibilityLabel={useAppText("searchSurvey_negativeHeaderText")}
        onPress={() => onPress("negative")}
      />
      <PillIcon
        icon={ThumbsUp}
        selected={chosen === "positive"}
        accessibilityLabel={useAppText("searchSurvey_positiveHeaderText")}
        onPress={() => onPress("positive")}
      />
    </View>
  );
}

const styles = StyleSheet.create({ thumbs: { flexDirection: "row", alignItems: "center" } });
