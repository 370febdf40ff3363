import Languages from "lucide-react-native/icons/languages";
import LibraryBig from "lucide-react-native/icons/library-big";
import List from "lucide-react-native/icons/list";
import { type ReactNode, useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { getContentGroupLabelIds } from "#/content/contentGroupLabels";
import { usePhraseCount } from "#/content/usePhraseCount";
import { AppImage } from "#/design/images/AppImage";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { theme } from "#/design/tokens/theme";
import type { ContentGroup, ContentHighlight } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";
import { usePhraseCountText } from "#/texts/usePhraseCountText";
import { useHighlightTitle, useNewLanguageText } from "./useHighlightTexts";
import { useOpenHighlight } from "./useOpenHighlight";

const groupKinds = {
  Area: { label: "area", color: atomColors.T90Skobeloff, borderRadius: 20 },
  Playlist: { label: "playlist", color: atomColors.B90LapisLazuli, borderRadius: 20 },
  Branch: { label: "branch", color: atomColors.BR90SealBrown, borderRadius: 8 },
} as const;

/** A highlight in the feed. */
export function HighlightCard({ highlight }: { highlight: ContentHighlight }) {
  const { contentType, contentGroup } = highlight;
  const visibleGroup = useAppSelector((state) =>
    contentGroup ? selectNormalizedContentGroups(state)[contentGroup.id] : undefined,
  );
  if (contentType === "ContentGroup") {
    if (!contentGroup || contentGroup.type === "Module" || !visibleGroup) return null;
    return (
      <GroupCard
        highlight={highlight}
        kind={groupKinds[contentGroup.type]}
        group={visibleGroup}
        imageUrl={contentGroup.imageUrl}
      />
    );
  }
  if (contentType === "Language") return <LanguageCard highlight={highlight} />;
  if (contentType !== "Phrases") return null;
  return (
    <Card highlight={highlight} iconGround={atomColors.Y10Cornsilk}>
      <List width={20} height={20} color={atomColors.Y80LMRYellowDark} />
    </Card>
  );
}

interface GroupCardProps {
  highlight: ContentHighlight;
  kind: (typeof groupKinds)[keyof typeof groupKinds];
  group: ContentGroup;
  imageUrl?: string;
}

function GroupCard({ highlight, kind, group, imageUrl }: GroupCardProps) {
  const label = useAppText(kind.label);
  const countText = usePhraseCountText(usePhraseCount(getContentGroupLabelIds(group)));
  return (
    <Card
      highlight={highlight}
      subtitle={kind === groupKinds.Branch ? label : `${label} · ${countText}`}
      iconGround={kind.color}
      iconRadius={kind.borderRadius}
    >
      <GroupIcon imageUrl={imageUrl} size={20} color={atomColors.N10White} />
    </Card>
  );
}

/** A group's picture, or the library's if it has none. */
export function GroupIcon(props: { imageUrl?: string; size: number; color: string }) {
  const { imageUrl, size, color } = props;
  const [failed, setFailed] = useState<string>();
  if (!imageUrl || imageUrl === failed)
    return <LibraryBig width={size} height={size} color={color} />;
  return (
    <AppImage name={imageUrl} size={size} tintColor={color} onError={() => setFailed(imageUrl)} />
  );
}

function LanguageCard({ highlight }: { highlight: ContentHighlight }) {
  return (
    <Card
      highlight={highlight}
      subtitle={useNewLanguageText(highlight)}
      iconGround={atomColors.R10MistyRose}
    >
      <Languages width={20} height={20} color={atomColors.R80LmrRedDark} />
    </Card>
  );
}

interface CardProps {
  highlight: ContentHighlight;
  subtitle?: string;
  iconGround: string;
  iconRadius?: number;
  /** The icon. */
  children: ReactNode;
}

function Card({ highlight, subtitle, iconGround, iconRadius = 20, children }: CardProps) {
  const title = useHighlightTitle(highlight);
  const open = useOpenHighlight();
  return (
    <Pressable
      role="button"
      aria-label={subtitle ? `${title}. ${subtitle}` : title}
      onPress={() => open(highlight)}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <View
        {...hiddenFromScreenreadersProps}
        style={[styles.icon, { backgroundColor: iconGround, borderRadius: iconRadius }]}
      >
        {children}
      </View>
      <View style={styles.texts}>
        <AppTextBoldSecondary fontSizeMultiplier={1.1} numberOfLines={2}>
          {title}
        </AppTextBoldSecondary>
        {subtitle ? (
          <AppTextSecondary fontSizeMultiplier={0.8} numberOfLines={2} style={styles.subtitle}>
            {subtitle}
          </AppTextSecondary>
        ) : null}
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  card: {
    minHeight: 72,
    flexDirection: "row",
    alignItems: "center",
    gap: 16,
    paddingVertical: 12,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderColor: atomColors.N30Platinum,
    borderRadius: 12,
    backgroundColor: atomColors.N20Cultured,
  },
  pressed: { borderColor: atomColors.N50Silver },
  icon: { width: 40, height: 40, alignItems: "center", justifyContent: "center" },
  texts: { flex: 1, gap: 2 },
  subtitle: { color: theme.text.pale },
});
