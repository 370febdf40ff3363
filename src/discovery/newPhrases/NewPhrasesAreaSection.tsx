import { useEffect, useRef, useState } from "react";
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import { FilledChevronDown } from "#/design/buttons/FilledChevronDown";
import { AppImage } from "#/design/images/AppImage";
import { useInert } from "#/design/overlays/inert";
import { AppTextHeaderBold, AppTextSecondary } from "#/design/text/AppText";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { theme } from "#/design/tokens/theme";
import type { ContentGroup } from "#/services/records";
import { useNewPhrasesText } from "../highlights/useHighlightTexts";
import type { HighlightedPhrase } from "./areasWithPhrases";
import { NewPhrasesPhraseRow } from "./NewPhrasesPhraseRow";

interface NewPhrasesAreaSectionProps {
  area: ContentGroup;
  phrases: HighlightedPhrase[];
  shadowStyle?: StyleProp<ViewStyle>;
}

/** An area's new phrases. A press on the heading collapses them. */
export function NewPhrasesAreaSection({ area, phrases, shadowStyle }: NewPhrasesAreaSectionProps) {
  const [isExpanded, setIsExpanded] = useState(true);
  const { dashboardButton } = useColorTheme("area");
  const countText = useNewPhrasesText(phrases.length);
  const list = useRef<View>(null);
  useInert(list, !isExpanded);
  const folding = useFolding(isExpanded);
  return (
    <View style={[styles.card, shadowStyle]}>
      <Pressable
        role="button"
        aria-expanded={isExpanded}
        aria-label={`${area.displayName}. ${countText}`}
        onPress={() => setIsExpanded(!isExpanded)}
        style={styles.header}
      >
        <View
          {...hiddenFromScreenreadersProps}
          style={[styles.tile, { backgroundColor: dashboardButton.backgroundColor }]}
        >
          <AppImage name={area.image} size={36} tintColor={dashboardButton.icon} />
        </View>
        <View style={styles.texts}>
          <AppTextHeaderBold>{area.displayName}</AppTextHeaderBold>
          <AppTextSecondary style={styles.count}>{countText}</AppTextSecondary>
        </View>
        <Animated.View {...hiddenFromScreenreadersProps} style={folding.chevron}>
          <FilledChevronDown
            size={16}
            backgroundColor={atomColors.N70DavysGray}
            foregroundColor={atomColors.N10White}
          />
        </Animated.View>
      </Pressable>
      <Animated.View
        {...(isExpanded ? undefined : hiddenFromScreenreadersProps)}
        style={[styles.clip, folding.list]}
      >
        <View ref={list} onLayout={folding.onListLayout} style={styles.list}>
          {phrases.map((phrase) => (
            <NewPhrasesPhraseRow key={phrase.labelId} phrase={phrase} />
          ))}
        </View>
      </Animated.View>
    </View>
  );
}

function useFolding(isExpanded: boolean) {
  const openness = useSharedValue(1);
  const height = useSharedValue(0);
  useEffect(() => {
    openness.set(withTiming(isExpanded ? 1 : 0, { duration: 150 }));
  }, [isExpanded, openness]);
  return {
    chevron: useAnimatedStyle(() => ({
      transform: [{ rotate: `${openness.get() * 180}deg` }],
    })),
    // Open, it is as high as the text size asks for.
    list: useAnimatedStyle(() => ({
      opacity: openness.get(),
      height: openness.get() === 1 ? "auto" : height.get() * openness.get(),
    })),
    onListLayout({ nativeEvent }: { nativeEvent: { layout: { height: number } } }) {
      if (nativeEvent.layout.height > 0) height.set(nativeEvent.layout.height);
    },
  };
}

const styles = StyleSheet.create({
  card: { borderRadius: 10, backgroundColor: atomColors.N20Cultured },
  header: {
    flexDirection: "row",
    alignItems: "center",
    gap: 16,
    paddingVertical: 20,
    paddingHorizontal: 16,
  },
  tile: { width: 60, height: 60, borderRadius: 10, alignItems: "center", justifyContent: "center" },
  texts: { flex: 1 },
  count: { color: theme.text.pale },
  clip: { overflow: "hidden" },
  list: { paddingHorizontal: 16 },
});
