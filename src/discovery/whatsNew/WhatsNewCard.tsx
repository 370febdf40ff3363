import Languages from "lucide-react-native/icons/languages";
import List from "lucide-react-native/icons/list";
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { IconBackground } from "#/design/cards/IconBackground";
import { MediumCard } from "#/design/cards/MediumCard";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import type { ContentHighlight } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { selectEffectivePackageKeys, selectPublicPackages } from "#/texts/packagesInForce";
import { GroupIcon } from "../highlights/HighlightCard";
import { useHighlightTitle, useNewLanguageText } from "../highlights/useHighlightTexts";
import { useOpenHighlight } from "../highlights/useOpenHighlight";
import { selectContentHighlightPackageMembershipById } from "../highlights/visibleHighlights";
import { getPackageDisplayNamesForHighlight } from "./packageNames";

interface WhatsNewCardProps {
  highlight: ContentHighlight;
  /** Whether the user sees it for the first time on this visit. */
  isNew: boolean;
  onPress: (highlight: ContentHighlight) => void;
}

/** A highlight in the list of all. */
export function WhatsNewCard({ highlight, isNew, onPress }: WhatsNewCardProps) {
  const open = useOpenHighlight();
  const packageNames = usePackageNames(highlight);
  return (
    <MediumCard
      title={useHighlightTitle(highlight)}
      description={useDescription(highlight)}
      icon={getIcon(highlight)}
      highlight={isNew}
      footer={packageNames.length > 0 ? <WhatsNewPackagesFooter names={packageNames} /> : undefined}
      onPress={() => {
        onPress(highlight);
        open(highlight);
      }}
    />
  );
}

const groupDescriptions = {
  Branch: "contentHighlight_newBranchDescription",
  Playlist: "contentHighlight_newPlaylistDescription",
  Area: "contentHighlight_newAreaDescription",
  Module: "contentHighlight_newAreaDescription",
} as const satisfies Record<string, AppTextKey>;

function useDescription(highlight: ContentHighlight): string | undefined {
  const { contentType, contentGroup } = highlight;
  const newLanguage = useNewLanguageText(highlight);
  const newGroup = useAppText(groupDescriptions[contentGroup?.type ?? "Area"]);
  const newPhrases = useAppText("contentHighlight_newPhrasesDescription");
  if (contentType === "ContentGroup") return newGroup;
  if (contentType === "Language") return newLanguage;
  return contentType === "Phrases" ? newPhrases : undefined;
}

const groupColors = {
  Branch: [atomColors.BR20DesertSand, atomColors.BR80VanDykeBrown],
  Playlist: [atomColors.B20UranianBlue, atomColors.B80LMRBlueDark],
  Area: [atomColors.T20LightCyan, atomColors.T80LMRTealDark],
} as const;

function getIcon({ contentType, contentGroup }: ContentHighlight): ReactNode {
  if (contentType === "ContentGroup") {
    if (!contentGroup || contentGroup.type === "Module") return null;
    const [ground, color] = groupColors[contentGroup.type];
    return (
      <OnGround ground={ground}>
        <GroupIcon imageUrl={contentGroup.imageUrl} size={25} color={color} />
      </OnGround>
    );
  }
  if (contentType === "Language")
    return (
      <OnGround ground={atomColors.R10MistyRose}>
        <Languages width={24} height={24} color={atomColors.R80LmrRedDark} />
      </OnGround>
    );
  if (contentType !== "Phrases") return null;
  return (
    <OnGround ground={atomColors.Y10Cornsilk}>
      <List width={24} height={24} color={atomColors.Y80LMRYellowDark} />
    </OnGround>
  );
}

function OnGround({ ground, children }: { ground: string; children: ReactNode }) {
  return (
    <View {...hiddenFromScreenreadersProps}>
      <IconBackground size={48} backgroundColor={ground}>
        {children}
      </IconBackground>
    </View>
  );
}

function usePackageNames(highlight: ContentHighlight): string[] {
  return getPackageDisplayNamesForHighlight(highlight, {
    membership: useAppSelector(selectContentHighlightPackageMembershipById),
    packageKeys: useAppSelector(selectEffectivePackageKeys),
    publicPackages: useAppSelector(selectPublicPackages),
  });
}

function WhatsNewPackagesFooter({ names }: { names: string[] }) {
  return (
    <View style={styles.packages}>
      {names.map((name) => (
        <View key={`WHATS_NEW_PACKAGE_${name}`} style={styles.package}>
          <AppTextBoldSecondary fontSizeMultiplier={0.8} style={styles.packageName}>
            {name}
          </AppTextBoldSecondary>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  packages: { flexDirection: "row", flexWrap: "wrap", gap: 8 },
  package: {
    paddingVertical: 4,
    paddingHorizontal: 12,
    borderRadius: 100,
    backgroundColor: atomColors.N30Platinum,
  },
  packageName: { textTransform: "uppercase" },
});
