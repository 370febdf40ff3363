import { useNavigation, useRoute } from "@react-navigation/native";
import { useEffect, useMemo, useRef } from "react";
import { StyleSheet, View } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import type { RootState } from "#/state/RootState";
import { AppSwitch } from "#/design/cards/AppSwitch";
import { useHeaderScroll } from "#/design/headers/headerScroll";
import { Page } from "#/design/page/Page";
import { LoadFailure } from "#/design/states/LoadFailure";
import { AppTextBoldSecondary, SubScreenHeaderText } from "#/design/text/AppText";
import { atomShadows } from "#/design/tokens/atomShadows";
import { theme } from "#/design/tokens/theme";
import { MissingContent } from "#/library/MissingContent";
import type { AppNavigation } from "#/routes/params";
import type { ContentHighlight } from "#/services/records";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { selectNewPhrasesViewMode, setNewPhrasesViewMode } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";
import { selectTranslations } from "#/texts/translationsSection";
import { getPublishedDay } from "../highlights/publishedDay";
import { useMissingHighlights } from "../highlights/useMissingHighlights";
import { selectContentHighlights } from "../highlights/visibleHighlights";
import { getAreasWithPhrases, type HighlightedPhrase } from "./areasWithPhrases";
import { NewPhrasesAreaSection } from "./NewPhrasesAreaSection";
import { NewPhrasesPhraseRow } from "./NewPhrasesPhraseRow";

export function NewPhrasesHoc() {
  const userLocale = useAppSelector(selectUserLocale);
  // A text if the screen was opened by its address.
  const { highlightId } = (useRoute().params ?? {}) as { highlightId?: number | string };
  const id = Number.parseInt(String(highlightId), 10);
  const highlight = useAppSelector((state) =>
    selectContentHighlights(state).find((candidate) => candidate.id === id),
  );
  if (!userLocale) return null;
  return highlight?.contentType === "Phrases" ? (
    <NewPhrases highlight={highlight} userLocale={userLocale} />
  ) : (
    <MissingHighlight />
  );
}

/** Whether the visible highlights are known. That requires the phrases. */
const selectAreHighlightsKnown = (state: RootState): boolean =>
  !state.contentHighlight.isFetching && Object.keys(selectTranslations(state)).length > 0;

function MissingHighlight() {
  const { areMissing, fetchHighlights } = useMissingHighlights();
  const areAllKnown = useAppSelector(selectAreHighlightsKnown);
  return areMissing ? (
    <LoadFailure onRetry={fetchHighlights} />
  ) : (
    <MissingContent areAllKnown={areAllKnown} />
  );
}

const noPhrases: HighlightedPhrase[] = [];

interface NewPhrasesProps {
  highlight: ContentHighlight;
  userLocale: string;
}

/** The phrases of a highlight, in one list or by area. */
function NewPhrases({ highlight, userLocale }: NewPhrasesProps) {
  const navigation = useNavigation<AppNavigation>();
  const dispatch = useAppDispatch();
  const day = getPublishedDay(highlight.publishDate, userLocale);
  useEffect(() => {
    if (day) navigation.setOptions({ headerSubTitle: day });
  }, [navigation, day]);

  const isGrouped = useAppSelector(selectNewPhrasesViewMode) === "grouped";
  const groupByAreas = useAppText("contentHighlight_groupByAreas");
  const { onTitleLayout } = useHeaderScroll();
  const phrases = highlight.phrases ?? noPhrases;
  return (
    <Page gap={24} contentContainerStyle={styles.page}>
      <View onLayout={onTitleLayout} style={styles.title}>
        {day ? (
          <AppTextBoldSecondary fontSizeMultiplier={0.8} style={styles.date}>
            {day}
          </AppTextBoldSecondary>
        ) : null}
        <SubScreenHeaderText big>
          {useAppText("contentHighlight_newPhrasesPageTitle")}
        </SubScreenHeaderText>
      </View>
      <View style={styles.switchLine}>
        <AppTextBoldSecondary style={styles.switchLabel}>{groupByAreas}</AppTextBoldSecondary>
        <AppSwitch
          accessibilityLabel={groupByAreas}
          value={isGrouped}
          onValueChange={(isOn) => {
            dispatch(setNewPhrasesViewMode(isOn ? "grouped" : "simple"));
          }}
        />
      </View>
      <Phrases phrases={phrases} isGrouped={isGrouped} />
    </Page>
  );
}

function Phrases({ phrases, isGrouped }: { phrases: HighlightedPhrase[]; isGrouped: boolean }) {
  const visibleGroups = useAppSelector(selectNormalizedContentGroups);
  const areas = useMemo(
    () => getAreasWithPhrases(phrases, visibleGroups),
    [phrases, visibleGroups],
  );
  const fadeIn = useFadeInAfterChange(isGrouped);
  return (
    <Animated.View style={[isGrouped && styles.areas, fadeIn]}>
      {isGrouped
        ? areas.map(({ area, highlightedPhrases }) => (
            <NewPhrasesAreaSection
              key={area.id}
              area={area}
              phrases={highlightedPhrases}
              shadowStyle={atomShadows.one}
            />
          ))
        : phrases.map((phrase) => (
            <NewPhrasesPhraseRow key={`NEW_PHRASE_ROW_${phrase.labelId}`} phrase={phrase} />
          ))}
    </Animated.View>
  );
}

function useFadeInAfterChange(value: unknown) {
  const opacity = useSharedValue(1);
  const former = useRef(value);
  useEffect(() => {
    if (former.current === value) return;
    former.current = value;
    opacity.set(0);
    opacity.set(withTiming(1, { duration: 250 }));
  }, [value, opacity]);
  return useAnimatedStyle(() => ({ opacity: opacity.get() }));
}

const styles = StyleSheet.create({
  page: { paddingBottom: 40 },
  title: { gap: 8 },
  date: { color: theme.text.pale, textTransform: "uppercase" },
  switchLine: { flexDirection: "row", alignItems: "center", gap: 16 },
  switchLabel: { flexShrink: 1 },
  areas: { gap: 24 },
});
