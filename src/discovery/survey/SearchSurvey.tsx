import ChevronLeft from "lucide-react-native/icons/chevron-left";
import { useRef, useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { SearchSurveyThumbs } from "#/content/searchRows/SearchSurveyThumbs";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { Pill } from "#/design/cards/Pill";
import { Pills } from "#/design/cards/Pills";
import { MaybeBottomSheetTextInput } from "#/design/inputs/MaybeBottomSheetTextInput";
import { BottomSheet } from "#/design/sheets/BottomSheet";
import { BottomSheetScrollView } from "#/design/sheets/BottomSheetScrollView";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { getSearchSurveyFunctions } from "#/state/searchSurveyRule";
import { selectSearchCounter, setSearchSurveySettings } from "#/state/settingsSection";
import type { SearchSurveyThumb } from "#/state/sheets";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { selectSearchSurvey, setSearchSurvey } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { reportSurveyStep, sendSurveyText } from "./surveyReports";
import { type SearchSurveyPill, usePillData } from "./usePillData";

const LONGEST_TEXT = 280;

/** Asks why a search was good or bad. */
export function SearchSurvey() {
  const dispatch = useAppDispatch();
  const sheet = useRef<SheetHandle>(null);
  const { visible, chosenThumb } = useAppSelector(selectSearchSurvey);
  const searchCounter = useAppSelector(selectSearchCounter);
  const { positivePillData, negativePillData } = usePillData();
  // Each thumb keeps its own choices.
  const [selected, setSelected] = useState<Record<SearchSurveyThumb, string[]>>({
    positive: [],
    negative: [],
  });
  const [text, setText] = useState("");
  const isClosing = useRef(false);

  const thumb = chosenThumb === "positive" ? "positive" : "negative";
  const pills = thumb === "positive" ? positivePillData : negativePillData;
  const pillKeys = pills
    .map(({ pillKey }) => pillKey)
    .filter((pillKey) => selected[thumb].includes(pillKey));
  const isOtherChosen = pillKeys.includes("other");
  const positiveHeader = useAppText("searchSurvey_positiveHeaderText");
  const negativeHeader = useAppText("searchSurvey_negativeHeaderText");
  const header = thumb === "positive" ? positiveHeader : negativeHeader;
  const skipText = useAppText("onboarding_skip");
  const submitText = useAppText("feedbackSubmit");

  const toggle = (pillKey: string) => {
    const isSelected = selected[thumb].includes(pillKey);
    reportSurveyStep(isSelected ? "PILL_DESELECTED" : "PILL_SELECTED", chosenThumb, { pillKey });
    setSelected({
      ...selected,
      [thumb]: isSelected
        ? selected[thumb].filter((key) => key !== pillKey)
        : [...selected[thumb], pillKey],
    });
  };

  const end = (action: "submitted" | "skipped") => {
    // The buttons can still be pressed while the sheet slides out.
    if (isClosing.current) return;
    isClosing.current = true;
    reportSurveyStep("SENT", chosenThumb, { action, pillKeys });
    if (action === "submitted" && isOtherChosen && text.trim())
      sendSurveyText(text, pillKeys, chosenThumb);
    const { withSurveySubmission, withSurveySkip } = getSearchSurveyFunctions();
    const now = new Date();
    sheet.current?.close();
    dispatch(
      setSearchSurveySettings(
        action === "submitted" ? withSurveySubmission(now, searchCounter) : withSurveySkip(now),
      ),
    );
  };

  return (
    <BottomSheet
      bottomSheetRef={sheet}
      contentIsScrollable
      onCancel={() => reportSurveyStep("CANCELLED", chosenThumb)}
      onClose={() => {
        if (visible) dispatch(setSearchSurvey({ show: false }));
      }}
    >
      <BottomSheetScrollView
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.content}
      >
        {isOtherChosen ? (
          <OtherPage
            header={header}
            text={text}
            onChangeText={setText}
            onBack={() => toggle("other")}
          />
        ) : (
          <ReasonsPage
            header={header}
            chosenThumb={chosenThumb}
            onThumb={(next) => {
              reportSurveyStep("SENTIMENT_CHANGED", next);
              dispatch(setSearchSurvey({ show: true, thumb: next }));
            }}
            pills={pills}
            selected={pillKeys}
            onToggle={toggle}
          />
        )}
        <View style={styles.buttons}>
          <CallToActionButton
            text={skipText}
            accessibilityLabel={skipText}
            buttonVariation="secondary"
            onPress={() => end("skipped")}
          />
          <CallToActionButton
            text={submitText}
            accessibilityLabel={submitText}
            onPress={() => end("submitted")}
          />
        </View>
      </BottomSheetScrollView>
    </BottomSheet>
  );
}

interface ReasonsPageProps {
  header: string;
  chosenThumb: SearchSurveyThumb | undefined;
  onThumb: (thumb: SearchSurveyThumb) => void;
  pills: SearchSurveyPill[];
  selected: string[];
  onToggle: (pillKey: string) => void;
}

function ReasonsPage({
  header,
  chosenThumb,
  onThumb,
  pills,
  selected,
  onToggle,
}: ReasonsPageProps) {
  return (
    <>
      <View style={styles.thumbs}>
        <SearchSurveyThumbs chosen={chosenThumb} gap={64} onPress={onThumb} />
      </View>
      <AppTextBoldSecondary
        role="heading"
        aria-level={2}
        fontSizeMultiplier={1.4}
        style={styles.header}
      >
        {header}
      </AppTextBoldSecondary>
      <Pills>
        {pills.map(({ id, pillKey, label }) => (
          <Pill
            key={`${pillKey} ${id}`}
            label={label}
            selected={selected.includes(pillKey)}
            onSelected={() => onToggle(pillKey)}
          />
        ))}
      </Pills>
    </>
  );
}

interface OtherPageProps {
  header: string;
  text: string;
  onChangeText: (text: string) => void;
  onBack: () => void;
}

function OtherPage({ header, text, onChangeText, onBack }: OtherPageProps) {
  const { lineHeight } = useScaledFontSize(atomTypography.sizeMultipliers.textInput);
  return (
    <>
      <Pressable role="button" aria-label={header} onPress={onBack} style={styles.back}>
        <ChevronLeft width={24} height={24} color={atomColors.N80Jet} />
        <AppTextBoldSecondary fontSizeMultiplier={1.2} style={styles.backText}>
          {header}
        </AppTextBoldSecondary>
      </Pressable>
      <MaybeBottomSheetTextInput
        variant="box"
        multiline
        numberOfLines={4}
        maxLength={LONGEST_TEXT}
        autoFocus
        placeholder={useAppText("feedbackInputPlaceholder")}
        value={text}
        onChangeText={onChangeText}
        style={{ minHeight: 3 * lineHeight }}
      />
    </>
  );
}

const styles = StyleSheet.create({
  content: { gap: 24, padding: designSystemSizes.layout.insetGutter, paddingBottom: 32 },
  thumbs: { alignItems: "center" },
  header: { textAlign: "center" },
  back: { flexDirection: "row", alignItems: "center", gap: 8, minHeight: MIN_PRESSABLE_SIZE },
  backText: { flexShrink: 1 },
  buttons: { flexDirection: "row", flexWrap: "wrap", justifyContent: "center", gap: 16 },
});
