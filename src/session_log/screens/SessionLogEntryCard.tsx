/*
 * Draws one log entry as a card, with its replies in an indented column below it. The outer
 * component handles the layout and passes the entry and its replies to the same inner component,
 * so both follow the same display mode. That component works out which side the staff spoke, picks
 * the badge and then decides whether to show one language or two.
 */
import Mic from "lucide-react-native/icons/mic";
import ShieldCheck from "lucide-react-native/icons/shield-check";
import { StyleSheet, View } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { useAppText } from "#/texts/appText";
import { useDateText } from "#/texts/useDateText";
import type { SessionLogEntry } from "../sessionLogEntries";
import type { GroupedSessionLogEntry } from "../sessionLogGroups";
import type { SessionLogDisplayMode } from "../sessionLoggingState";

/** An entry of the log, with its replies. */
export function SessionLogEntryCard(props: {
  /**
   * Replies come nested in the entry by the grouping step. They have no replies of their own, so
   * one level of nesting is enough.
   */
  entry: GroupedSessionLogEntry;
  displayMode: SessionLogDisplayMode;
}) {
  const { entry, displayMode } = props;
  return (
    <View style={styles.card}>
      <Entry entry={entry} displayMode={displayMode} />
      {entry.replies && (
        <View style={styles.replies}>
          {entry.replies.map((reply) => (
            <Entry key={reply.id} entry={reply} displayMode={displayMode} isReply />
          ))}
        </View>
      )}
    </View>
  );
}

interface EntryProps {
  entry: SessionLogEntry;
  displayMode: SessionLogDisplayMode;
  isReply?: boolean;
}

function Entry({ entry, displayMode, isReply = false }: EntryProps) {
  const writeDate = useDateText();
  // The direction decides which side is the staff's language: the source when staff spoke, the
  // target when the patient did.
  const isFromStaff = entry.direction === "hcpToPatient";
  const repliesLabel = useAppText("sessionLog_repliesLabel");
  // The condition picks the key and not whether the hook runs, because hooks must run in the same
  // order on every render.
  const direction = useAppText(
    isFromStaff ? "sessionLog_directionStaffToPatient" : "sessionLog_directionPatientToStaff",
  );
  // Any method other than "verified" gets the machine badge.
  const isMachine = entry.translationMethod !== "verified";
  const method = useAppText(isMachine ? "sessionLog_badgeMachine" : "sessionLog_badgeVerified");
  // The capital letter matters: JSX would read a lower-case name as a built-in element.
  const Method = isMachine ? Mic : ShieldCheck;

  const source = { text: entry.sourceText, language: entry.sourceLanguageCode };
  const target = { text: entry.targetText, language: entry.targetLanguageCode };
  // For a phrase "Are you in pain?" → "¿Tiene dolor?" this is the source; for the reply "Sí" →
  // "Yes" it is the target. If it is empty, both sides are kept and the blank one is filtered out
  // later, so the patient's text still appears. The filter runs before the index is used, so the
  // first visible line never gets a divider.
  const staffLine = isFromStaff ? source : target;
  // A translation that was withheld is logged without its text.
  const lines = displayMode === "myLanguage" && staffLine.text ? [staffLine] : [source, target];
  // Without a source name the direction label takes its place. A missing target name leaves a
  // trailing space, which is trimmed on rendering.
  const languages = `${entry.sourceLanguageName || direction} → ${entry.targetLanguageName ?? ""}`;
  return (
    <View style={styles.entry}>
      <View style={styles.header}>
        <AppTextSecondary fontSizeMultiplier={0.9} style={styles.grey}>
          {isReply && `${repliesLabel} · `}
          {writeDate(entry.createdAt, "HH:mm")} • {languages.trim()}
        </AppTextSecondary>
        <View role="img" aria-label={method}>
          <Method width={18} height={18} color={atomColors.N70DavysGray} />
        </View>
      </View>
      {lines
        .filter(({ text }) => text !== "")
        .map(({ text, language }, index) => (
          <View key={index} style={index > 0 && styles.nextLine}>
            <AppTextSecondary fontSizeMultiplier={1.1} language={language} style={styles.text}>
              {text}
            </AppTextSecondary>
          </View>
        ))}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    marginTop: 12,
    padding: 16,
    borderRadius: 16,
    backgroundColor: atomColors.N20Cultured,
    gap: 12,
  },
  replies: {
    marginLeft: 8,
    paddingLeft: 16,
    borderLeftWidth: 3,
    borderLeftColor: atomColors.B40HorizonBlue,
    gap: 16,
  },
  entry: { gap: 8 },
  header: { flexDirection: "row", alignItems: "flex-start", gap: 12 },
  grey: { flex: 1, color: atomColors.N70DavysGray },
  nextLine: { paddingTop: 8, borderTopWidth: 1, borderTopColor: atomColors.N40LightGray },
  text: { color: atomColors.N90EerieBlack },
});
