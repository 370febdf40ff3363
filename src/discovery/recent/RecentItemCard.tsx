/*
 * Draws one recently used item as a pressable card with an icon, two single lines of text and, for
 * starred items, a small star in the corner. The card keeps no state: the texts, the picture and
 * both press handlers come ready with the item from useRecentItems, and the parent sets the width
 * limit.
 */
import Star from "lucide-react-native/icons/star";
import { Pressable, StyleSheet, View } from "react-native";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { theme } from "#/design/tokens/theme";
import { ListIcon } from "#/library/ListIcon";
import type { RecentItem } from "./useRecentItems";

/**
 * Screen readers get one label made of name and subtitle, such as "Group 7. Area", while the icon
 * and the star are hidden from them.
 */
export function RecentItemCard({ item, maxWidth }: { item: RecentItem; maxWidth: number }) {
  const { name, subtitle, icon, starred, buttonType } = item;
  // Areas differ from both kinds of playlist by this colour alone.
  const backgroundColor =
    buttonType === "area" ? atomColors.T90Skobeloff : atomColors.B90LapisLazuli;
  return (
    <Pressable
      role="button"
      aria-label={`${name}. ${subtitle}`}
      onPress={item.onPress}
      onLongPress={item.onLongPress}
      style={({ pressed }) => [
        styles.card,
        { maxWidth },
        starred && styles.besideStar,
        pressed && styles.pressed,
      ]}
    >
      <View {...hiddenFromScreenreadersProps} style={[styles.icon, { backgroundColor }]}>
        <ListIcon image={icon} size={26} color={atomColors.N10White} />
      </View>
      <View style={styles.texts}>
        <AppTextBoldSecondary fontSizeMultiplier={1.1} numberOfLines={1}>
          {name}
        </AppTextBoldSecondary>
        <AppTextSecondary fontSizeMultiplier={0.8} numberOfLines={1} style={styles.subtitle}>
          {subtitle}
        </AppTextSecondary>
      </View>
      {starred ? (
        <View {...hiddenFromScreenreadersProps} style={styles.star}>
          <Star
            width={12}
            height={12}
            color={atomColors.Y80LMRYellowDark}
            fill={atomColors.Y60LMRYellowLight}
          />
        </View>
      ) : null}
    </Pressable>
  );
}

/**
 * The star covers 8 to 20 from the right edge (right 8 plus width 12), so besideStar raises the
 * right padding from 16 to 32 and leaves 12 free beside the text. It must follow card in the style
 * array to win. The icon with padding and border makes 52 + 16 + 2 = 70, just under minHeight.
 */
const styles = StyleSheet.create({
  card: {
    minHeight: 72,
    minWidth: 180,
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
    paddingVertical: 8,
    paddingLeft: 10,
    paddingRight: 16,
    borderWidth: 1,
    borderColor: atomColors.N40LightGray,
    borderRadius: 16,
    backgroundColor: atomColors.N10White,
  },
  besideStar: { paddingRight: 32 },
  pressed: { borderColor: atomColors.N60SpanishGray },
  icon: { width: 52, height: 52, borderRadius: 24, alignItems: "center", justifyContent: "center" },
  texts: { flexShrink: 1, gap: 2 },
  subtitle: { color: theme.text.pale },
  star: { position: "absolute", top: 8, right: 8, pointerEvents: "none" },
});
