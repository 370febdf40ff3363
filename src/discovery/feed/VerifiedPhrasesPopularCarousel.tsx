import { useNavigation } from "@react-navigation/native";
import ChevronRight from "lucide-react-native/icons/chevron-right";
import { Pressable, StyleSheet, View } from "react-native";
import { openContentGroup } from "#/content/groups/openContentGroup";
import { AppTextBoldPrimary, AppTextPrimary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import type { AppNavigation } from "#/routes/params";
import type { ContentGroup } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { CardStrip } from "./CardStrip";
import { selectPopularGroups } from "./feedGroups";
import { useWidestCard } from "./useWidestCard";

const palettes = [
  { face: atomColors.B90LapisLazuli, accent: atomColors.B70BlueCrayola },
  { face: atomColors.T90Skobeloff, accent: atomColors.T100DeepJungle },
] as const;

/** Popular content. */
export function VerifiedPhrasesPopularCarousel() {
  const groups = useAppSelector(selectPopularGroups);
  if (groups.length === 0) return null;
  return (
    <CardStrip gap={12}>
      {groups.map((group, position) => (
        <PopularCard key={group.id} group={group} palette={palettes[position % 2 ? 1 : 0]} />
      ))}
    </CardStrip>
  );
}

interface PopularCardProps {
  group: ContentGroup;
  palette: (typeof palettes)[number];
}

function PopularCard({ group, palette }: PopularCardProps) {
  const navigation = useNavigation<AppNavigation>();
  const maxWidth = useWidestCard();
  const description = useAppText("popularCarousel_description");
  return (
    <Pressable
      role="button"
      aria-label={`${group.displayName}. ${description}`}
      onPress={() => openContentGroup(navigation, group)}
      style={({ pressed }) => [
        styles.card,
        { maxWidth, backgroundColor: palette.face, borderLeftColor: palette.accent },
        pressed && styles.pressed,
      ]}
    >
      <View style={styles.texts}>
        <AppTextBoldPrimary fontSizeMultiplier={1.1} numberOfLines={1}>
          {group.displayName}
        </AppTextBoldPrimary>
        <AppTextPrimary fontSizeMultiplier={0.9} numberOfLines={2}>
          {description}
        </AppTextPrimary>
      </View>
      <View {...hiddenFromScreenreadersProps}>
        <ChevronRight width={22} height={22} color={atomColors.N10White} />
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  card: {
    minWidth: 240,
    flexDirection: "row",
    alignItems: "center",
    gap: 16,
    borderRadius: 6,
    borderLeftWidth: 8,
    paddingVertical: 16,
    paddingLeft: 16,
    paddingRight: 16,
  },
  pressed: { opacity: 0.85 },
  texts: { flexShrink: 1, flexGrow: 1, gap: 2 },
});
