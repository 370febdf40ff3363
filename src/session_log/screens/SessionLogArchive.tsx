/*
 * Lists the saved sessions as cards, each of which opens its session by id. The sessions come from
 * the store in the order in which the selector gives them. A card shows a title and the number of
 * entries.
 */
import { useNavigation } from "@react-navigation/native";
import ChevronRight from "lucide-react-native/icons/chevron-right";
import { Pressable, StyleSheet, View } from "react-native";
import { Page } from "#/design/page/Page";
import { NoAccess } from "#/design/states/NoAccess";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppSelector } from "#/state/storeAccess";
import { extractAppTextElements, fillPlaceholders, useAppText } from "#/texts/appText";
import { useDateText } from "#/texts/useDateText";
import {
  selectIsSessionLogRead,
  selectSessionLoggingStoredSessions,
} from "../sessionLoggingSection";
import type { SessionLogSession } from "../sessionLoggingState";
import { useSessionLogging } from "../useSessionLogging";

/** The sessions that the user has saved. */
export function SessionLogArchive() {
  const { featureAvailable } = useSessionLogging();
  const sessions = useAppSelector(selectSessionLoggingStoredSessions);
  // An empty list means that nothing is saved only once the log has been read. Before that the
  // page shows neither cards nor the text for an empty archive.
  const isRead = useAppSelector(selectIsSessionLogRead);
  const title = useAppText("sessionLog_savedSessionsTitle");
  const emptyText = useAppText("sessionLog_noSavedSessions");
  // The hooks above run even without access, since React needs them in the same order in each
  // render.
  if (!featureAvailable) return <NoAccess />;
  return (
    <Page title={title} gap={16}>
      {isRead && sessions.length === 0 && (
        <AppTextSecondary style={styles.grey}>{emptyText}</AppTextSecondary>
      )}
      {sessions.map((session) => (
        <SessionCard key={session.id} session={session} />
      ))}
    </Page>
  );
}

function SessionCard({ session }: { session: SessionLogSession }) {
  const navigation = useNavigation<AppNavigation>();
  const dateText = useDateText()(session.createdAt, "PPP p");
  // A session without a title goes by its date, so title and dateText are then the same string.
  // The label below relies on this.
  const title = session.title ?? dateText;
  // The number is filled in before the text is split into elements, so it comes out bold if it
  // stands in an emphasized part.
  const count = fillPlaceholders(useAppText("sessionLog_savedSessionEntryCount"), {
    count: session.entries.length,
  });
  // The label adds the date to a session's own title: "Round" is read as "Round, " and the date.
  // An untitled session has its date read once, not twice.
  return (
    <Pressable
      role="button"
      aria-label={title === dateText ? title : `${title}, ${dateText}`}
      onPress={() => navigation.navigate(Routes.SessionLogSaved, { sessionId: session.id })}
      style={({ pressed }) => [styles.card, pressed && { opacity: 0.8 }]}
    >
      <View style={styles.texts}>
        <AppTextBoldSecondary>{title}</AppTextBoldSecondary>
        <AppTextSecondary style={styles.grey}>
          {extractAppTextElements(count).map(({ text, type, typeOrder }) =>
            type === "Emphasis" ? (
              <AppTextBoldSecondary key={`${type}${typeOrder}`}>{text}</AppTextBoldSecondary>
            ) : (
              text
            ),
          )}
        </AppTextSecondary>
      </View>
      <ChevronRight width={20} height={20} color={atomColors.N70DavysGray} />
    </Pressable>
  );
}

/**
 * The texts take the free width, which keeps the chevron at the card's right edge.
 */
const styles = StyleSheet.create({
  grey: { color: atomColors.N70DavysGray },
  card: {
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
    padding: 16,
    borderRadius: 16,
    backgroundColor: atomColors.Y10Cornsilk,
    ...atomShadows.two,
  },
  texts: { flex: 1, gap: 4 },
});
