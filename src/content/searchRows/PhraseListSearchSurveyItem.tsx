import Heart from "lucide-react-native/icons/heart";
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { keyboard } from "#/platform/keyboard";
import type { SearchSurveyThumb } from "#/state/sheets";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { selectSearchSurvey, setSearchSurvey } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { SearchSurveyThumbs } from "./SearchSurveyThumbs";

interface PhraseListSearchSurveyItemProps {
  /** At the end of the list, where it only has a place without a footer. */
  isLastSearchSurveyItem: boolean;
  shouldRenderIfLast: boolean;
  surveySubmittedThisSearch: boolean;
  logSearchSurveyTriggeredEvent: (
    listPosition: number | "end_of_list",
    thumb: SearchSurveyThumb,
  ) => void;
  listIndex: number;
}

/** Asks between the results whether the search was good, and thanks for the answer. */
export function PhraseListSearchSurveyItem(props: PhraseListSearchSurveyItemProps) {
  const { isLastSearchSurveyItem: isLast, listIndex } = props;
  if (isLast && !props.shouldRenderIfLast) return null;
  if (props.surveySubmittedThisSearch) return <SearchSurveyThanksItem isLast={isLast} />;
  return (
    <SearchSurveyStartSurveyItem
      isLast={isLast}
      onStart={(thumb) =>
        props.logSearchSurveyTriggeredEvent(isLast ? "end_of_list" : listIndex, thumb)
      }
    />
  );
}

interface SearchSurveyStartSurveyItemProps {
  isLast: boolean;
  onStart: (thumb: SearchSurveyThumb) => void;
}

function SearchSurveyStartSurveyItem({ isLast, onStart }: SearchSurveyStartSurveyItemProps) {
  const dispatch = useAppDispatch();
  const { visible, chosenThumb } = useAppSelector(selectSearchSurvey);
  const question = useAppText("searchSurveyTrigger");
  return (
    <SurveyRow isLast={isLast}>
      <AppTextBoldSecondary
        fontSizeMultiplier={isLast ? LAST_ROW_TEXT : 1}
        style={isLast ? styles.centred : styles.text}
      >
        {question}
      </AppTextBoldSecondary>
      <SearchSurveyThumbs
        chosen={visible ? chosenThumb : undefined}
        gap={isLast ? 62 : 16}
        onPress={(thumb) => {
          keyboard.dismiss();
          onStart(thumb);
          dispatch(setSearchSurvey({ show: true, thumb }));
        }}
      />
    </SurveyRow>
  );
}

function SearchSurveyThanksItem({ isLast }: { isLast: boolean }) {
  const thanks = useAppText("feedbackThanks");
  return (
    <SurveyRow isLast={isLast}>
      {isLast ? (
        <AppTextSecondary fontSizeMultiplier={LAST_ROW_TEXT} style={styles.centred}>
          {thanks}
        </AppTextSecondary>
      ) : (
        <AppTextBoldSecondary style={styles.text}>{thanks}</AppTextBoldSecondary>
      )}
      <View {...hiddenFromScreenreadersProps}>
        <Heart width={35} height={30} color={theme.primary} fill={theme.primary} />
      </View>
    </SurveyRow>
  );
}

function SurveyRow({ isLast, children }: { isLast: boolean; children: ReactNode }) {
  return <View style={[styles.row, isLast ? styles.block : styles.line]}>{children}</View>;
}

const LAST_ROW_TEXT = 1.1333;

const styles = StyleSheet.create({
  row: {
    ...pageColumn,
    alignItems: "center",
    gap: 16,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  line: {
    flexDirection: "row",
    paddingVertical: 12,
    borderBottomWidth: 1,
    borderBottomColor: atomColors.N30Platinum,
  },
  block: { paddingVertical: 28 },
  text: { flex: 1 },
  centred: { textAlign: "center" },
});
