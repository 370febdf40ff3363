import { useNavigation } from "@react-navigation/native";
import Bell from "lucide-react-native/icons/bell";
import BellDot from "lucide-react-native/icons/bell-dot";
import { PressableIcon } from "#/design/buttons/PressableIcon";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize } from "#/design/tokens/sizes";
import { selectSeenContentHighlights } from "#/discovery/contentHighlightSection";
import { selectContentHighlights } from "#/discovery/highlights/visibleHighlights";
import { openInTab } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { useFeatureFlag } from "#/texts/useFeatureFlag";

/** Opens the list of new content. Marked while the user hasn't seen all of it. */
export function WhatsNewIndicator() {
  const navigation = useNavigation<AppNavigation>();
  const { isTablet } = useMediaQueries();
  const label = useAppText("contentHighlight_newContentTitle");
  const hasLabel = useFeatureFlag({ appTextKey: "contentHighlight_newContentTitle" });
  const highlights = useAppSelector(selectContentHighlights);
  const seen = useAppSelector(selectSeenContentHighlights);
  if (highlights.length === 0 || !hasLabel) return null;
  const Glyph = highlights.every(({ id }) => seen[id]) ? Bell : BellDot;
  const size = getHeaderIconSize(isTablet, 22);
  return (
    <PressableIcon
      iconWidth={size}
      accessibilityLabel={label}
      onPress={() => openInTab(navigation, Tabs.TabSearch, Routes.WhatsNew)}
    >
      {({ pressed }) => (
        <Glyph
          width={size}
          height={size}
          color={pressed ? atomColors.N60SpanishGray : atomColors.N80Jet}
        />
      )}
    </PressableIcon>
  );
}
