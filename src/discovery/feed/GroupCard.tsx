/*
 * Shows a content group as a pressable card, the texts first and the picture after them, and opens
 * the group when pressed. The owner decides on the picture's size and on the look at rest and
 * while pressed.
 */
import { useNavigation } from "@react-navigation/native";
import { Pressable, StyleSheet, View, type ViewStyle } from "react-native";
import { openContentGroup } from "#/content/groups/openContentGroup";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";
import type { AppNavigation } from "#/routes/params";
import type { ContentGroup } from "#/services/records";
import { GroupPicture } from "./GroupPicture";

interface GroupCardProps {
  group: ContentGroup;
  /** Such as "12 phrases". */
  countText?: string;
  /**
   * Both width and height. Without a picture, or if it fails to load, the texts take this space
   * too.
   */
  pictureSize: number;
  style?: ViewStyle;
  /**
   * Applied last, so it wins over both the card's own style and the given one.
   */
  pressedStyle: ViewStyle;
}

/** A card with a content group's name, description and picture. */
export function GroupCard({ group, countText, pictureSize, style, pressedStyle }: GroupCardProps) {
  const navigation = useNavigation<AppNavigation>();
  const { displayName, secondaryText, squareImage } = group;
  // The card is read out as one label, such as "Pain. 12 phrases. At the ward". Missing parts are
  // left out together with their full stop.
  return (
    <Pressable
      role="button"
      aria-label={[displayName, countText, secondaryText].filter(Boolean).join(". ")}
      onPress={() => openContentGroup(navigation, group)}
      style={({ pressed }) => [styles.card, style, pressed && pressedStyle]}
    >
      <View style={styles.texts}>
        <AppTextBoldSecondary fontSizeMultiplier={1.1}>{displayName}</AppTextBoldSecondary>
        {countText ? (
          <AppTextSecondary fontSizeMultiplier={0.95}>{countText}</AppTextSecondary>
        ) : null}
        {secondaryText ? (
          <AppTextSecondary fontSizeMultiplier={0.85} style={styles.secondary}>
            {secondaryText}
          </AppTextSecondary>
        ) : null}
      </View>
      <GroupPicture address={squareImage} size={pictureSize} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: "row",
    alignItems: "center",
    gap: 16,
    padding: 16,
    borderWidth: 1,
    borderColor: atomColors.N40LightGray,
    borderRadius: 16,
    backgroundColor: atomColors.N10White,
  },
  texts: { flex: 1, gap: 2 },
  secondary: { color: theme.text.pale },
});
