/*
 * Shows the replies to an open phrase: the listed ones that can be used with the current
 * languages, a spoken one if live translation is on offer, and an instruction for the patient. The
 * phrase gives only ids, which are filtered against the loaded translations and then resolved one
 * by one. Both steps read the same store, so a change of language updates the selection and the
 * texts together.
 */
import ClipboardList from "lucide-react-native/icons/clipboard-list";
import Info from "lucide-react-native/icons/info";
import { StyleSheet, View } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import type { ColorThemeType } from "#/design/themes/colorThemes";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { designSystemSizes } from "#/design/tokens/sizes";
import { selectShowLiveTranslateTab } from "#/live_translate/liveTranslateSection";
import { LiveTranslateReplyHoc } from "#/live_translate/reply/LiveTranslateReplyHoc";
import { selectShowLiveTranslatePhrases } from "#/organization/useOrganizationSettings";
import type { PhraseTranslation } from "#/services/records";
import {
  selectTargetLanguage,
  selectTargetLocale,
  selectUserLocale,
} from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { selectPhrase } from "#/texts/translationsSection";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { getPhraseColors } from "./phraseColors";
import { phraseStyles } from "./phraseStyles";
import { Reply, type ReplyProps } from "./Reply";
import type { TranslationUse } from "./translationUse";

interface RepliesProps {
  /** The question, in the user's language. */
  phrase: PhraseTranslation;
  onReplyStopPlaying: (replyId: number) => void;
  onTranslationUsed: (use: TranslationUse) => void;
  /** Parts the answers from the block above. */
  hasSensitiveWarning?: boolean;
  showEvaluationInfo?: boolean;
  isTutorial?: boolean;
  specificColorTheme?: `${ColorThemeType}`;
  /** The question has no verified translation. */
  useSecondaryColor?: boolean;
}

/** What the patient can answer to an open phrase: one of these sentences, or in their own words. */
export function Replies(props: RepliesProps) {
  const { phrase, specificColorTheme, isTutorial = false } = props;
  const { id, replies, isEvaluationPhrase, supportsLiveTranslateReply } = phrase;
  // A phrase that supports only spoken replies may have no list, so an empty one stands in.
  const shownIds = useShownReplies(replies ?? []);
  const isLiveTranslateOffered = useAppSelector(selectShowLiveTranslateTab);
  const isVoiceReplyOn = useFeatureFlag({ appTextKey: "featureFlag_liveTranslate_Reply" });
  const hasTargetLocale = useAppSelector(selectTargetLocale) !== undefined;
  // Undoes the negation of the prop: the wrapper passes true for an unverified phrase, and this
  // asks for the unverified colours, the same as in the phrase above.
  const colors = getPhraseColors(useColorTheme(specificColorTheme), !props.useSecondaryColor);
  // The mark on the phrase isn't enough: the other instruction and icon appear only if evaluation
  // info is to be shown.
  const isEvaluation = !!props.showEvaluationInfo && isEvaluationPhrase;
  const instruction = useAppText(
    isEvaluation ? "reply_evaluationInstructionText" : "reply_instructionText_v2",
  );
  // Without a patient's locale there is nothing to reply in; without live translation there must
  // be at least one listed reply. The return stands after all hooks, since their number mustn't
  // differ between renders.
  if (!hasTargetLocale || (!isLiveTranslateOffered && shownIds.length === 0)) return null;

  const Glyph = isEvaluation ? ClipboardList : Info;
  // The spoken reply has three conditions: the tab is offered, the feature flag is on, and this
  // phrase supports it. The instruction closes the block in every case.
  return (
    <View
      style={[
        styles.block,
        props.hasSensitiveWarning && styles.apart,
        { backgroundColor: colors.background },
      ]}
    >
      {shownIds.map((replyId) => (
        <ShownReply
          key={replyId}
          replyId={replyId}
          specificColorTheme={specificColorTheme}
          onReplyStopPlaying={props.onReplyStopPlaying}
          onTranslationUsed={props.onTranslationUsed}
        />
      ))}
      {isLiveTranslateOffered && isVoiceReplyOn && supportsLiveTranslateReply ? (
        <LiveTranslateReplyHoc
          specificColorTheme={specificColorTheme}
          isTutorial={isTutorial}
          logProps={{ labelId: id }}
        />
      ) : null}
      <View style={styles.instruction}>
        <Glyph width={16} height={16} color={colors.paleText} />
        <AppTextSecondary
          fontSizeMultiplier={0.9}
          style={[phraseStyles.notice, styles.instructionText, { color: colors.paleText }]}
        >
          {instruction}
        </AppTextSecondary>
      </View>
    </View>
  );
}

function ShownReply({
  replyId,
  ...props
}: Omit<ReplyProps, "localizedPhrase"> & { replyId: number }) {
  // Subscribes each reply to its own two translations, so that a change in one needn't draw its
  // neighbours again.
  const own = useAppSelector((state) => selectPhrase(state, selectUserLocale(state), replyId));
  const patients = useAppSelector((state) =>
    selectPhrase(state, selectTargetLocale(state), replyId),
  );
  // Without a text in the user's language there is nothing to draw. The patient's may be missing,
  // which happens when machine translation is allowed.
  return own ? <Reply {...props} localizedPhrase={own} targetPhrase={patients} /> : null;
}

/** The answers that both sides can read. */
function useShownReplies(replies: readonly number[]): number[] {
  // With ids 12, 15 and 18, where 15 has no translation for the patient and machine translation
  // isn't allowed, this gives "12,18", which becomes [12, 18] below. An array made here would be a
  // new value after each change of the store and would cause a render each time.
  const shown = useAppSelector((state) => {
    const [user, patient] = [selectUserLocale(state), selectTargetLocale(state)];
    // Where machine translation is allowed, the user's own text suffices; otherwise a reply must
    // exist in both languages.
    const isMachineAllowed = selectShowLiveTranslatePhrases(state, selectTargetLanguage(state));
    // As a text, so that equal lists are equal.
    return replies
      .filter(
        (id) =>
          selectPhrase(state, user, id) && (isMachineAllowed || selectPhrase(state, patient, id)),
      )
      .join();
  });
  // Splitting an empty text gives one empty part, which Number turns into 0. Without this test, no
  // replies would become a reply with the id 0.
  return shown === "" ? [] : shown.split(",").map(Number);
}

const { gutter } = designSystemSizes.layout;

/**
 * The block has no padding at its top, as it normally follows the opened phrase directly; apart
 * adds it only after a warning.
 */
const styles = StyleSheet.create({
  block: { gap: 8, paddingHorizontal: gutter, paddingBottom: 16 },
  apart: { paddingTop: 16 },
  instruction: { flexDirection: "row", alignItems: "center", gap: 8, paddingTop: 4 },
  instructionText: { flex: 1 },
});
