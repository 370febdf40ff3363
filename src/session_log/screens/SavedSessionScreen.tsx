/*
 * Shows one saved session, found by the id in the route's params, and lets the user copy or delete
 * it. The outer component handles the cases without a session or without access; the inner one
 * gets an existing session, groups its entries by day and passes them to the list. Copying opens a
 * bottom sheet through the store, and deleting asks first.
 */
import { useNavigation, useRoute, type RouteProp } from "@react-navigation/native";
import Copy from "lucide-react-native/icons/copy";
import Trash2 from "lucide-react-native/icons/trash-2";
import { useLayoutEffect, useMemo } from "react";
import { StyleSheet, View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { Page } from "#/design/page/Page";
import { NoAccess } from "#/design/states/NoAccess";
import { AppTextSecondary, SubScreenHeaderText } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { openSessionCopyBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { askFirst } from "#/texts/eventTexts";
import { useDateText } from "#/texts/useDateText";
import { groupSessionLogEntries } from "../sessionLogGroups";
import {
  deleteStoredSession,
  selectIsSessionLogRead,
  selectSessionLoggingSessionById,
} from "../sessionLoggingSection";
import type { SessionLogSession } from "../sessionLoggingState";
import { useSessionLogging } from "../useSessionLogging";
import { SessionLogEntriesList } from "./SessionLogEntriesList";

/** One session that the user has saved. */
export function SavedSessionScreen() {
  const { params } = useRoute<RouteProp<RouteParams, "SessionLogSaved">>();
  const { featureAvailable } = useSessionLogging();
  // The session is undefined if the params are missing, if the id is unknown, and also right after
  // the session has been deleted.
  const session = useAppSelector((state) =>
    selectSessionLoggingSessionById(state, params?.sessionId),
  );
  // Until the log counts as read, a session that is not found may still turn up, so the page stays
  // blank instead of saying that it is missing.
  const isRead = useAppSelector(selectIsSessionLogRead);
  const title = useAppText("sessionLog_savedSessionsTitle");
  const missingText = useAppText("sessionLog_savedSessionMissing");
  if (!featureAvailable) return <NoAccess />;
  if (session) return <SavedSession session={session} />;
  return (
    <Page title={title}>
      {isRead && <AppTextSecondary style={styles.grey}>{missingText}</AppTextSecondary>}
    </Page>
  );
}

/**
 * A component of its own, so that its hooks can rely on a session and run only when there is one.
 */
function SavedSession({ session }: { session: SessionLogSession }) {
  const navigation = useNavigation<AppNavigation>();
  const dispatch = useAppDispatch();
  const writeDate = useDateText();
  // Grouped again only when the entries change, so other renders hand the list the same groups.
  const groups = useMemo(() => groupSessionLogEntries(session.entries), [session.entries]);
  // The header tells when the session was created, while the heading in the page shows the day of
  // the first group. The two can differ.
  const headerTitle = writeDate(session.createdAt, "PPP");
  // Without entries the copy button is disabled and grey, but the session can still be deleted.
  const isEmpty = groups.length === 0;

  // A layout effect sets the title before the screen is painted, so that no other title flashes up
  // first.
  useLayoutEffect(() => navigation.setOptions({ headerTitle }), [navigation, headerTitle]);

  const copy = () => {
    // This counts the press that opens the sheet, whether or not the user goes on to copy
    // something there.
    amplitudeLogger.logSessionLogSavedSessionAction("copy");
    dispatch(openSessionCopyBottomSheet({ sessionId: session.id }));
  };
  const remove = async () => {
    const isSure = await askFirst({
      title: "sessionLog_deleteSessionHeader",
      message: "sessionLog_deleteSessionDescription",
      confirm: "delete",
      isDestructive: true,
    });
    if (!isSure) return;
    amplitudeLogger.logSessionLogSavedSessionAction("delete");
    // The user may have left while the question was open, and then no other screen must be closed.
    // Leaving comes before the deletion, because the outer component would otherwise switch to the
    // text for a missing session while this screen is still in front.
    if (navigation.isFocused()) leaveScreen(navigation);
    dispatch(deleteStoredSession(session.id));
  };
  return (
    <Page>
      <View style={styles.heading}>
        <SubScreenHeaderText big style={styles.title}>
          {groups[0] ? writeDate(groups[0].day, "PPP") : ""}
        </SubScreenHeaderText>
        <PressableIcon
          iconWidth={20}
          pressAreaAlignment={PressAreaAlignment.Right}
          accessibilityLabel={useAppText("sessionLog_primaryCopyCta")}
          disabled={isEmpty}
          onPress={copy}
        >
          <Copy
            width={20}
            height={20}
            color={isEmpty ? atomColors.N50Silver : atomColors.N90EerieBlack}
          />
        </PressableIcon>
        <PressableIcon
          iconWidth={18}
          pressAreaAlignment={PressAreaAlignment.Right}
          accessibilityLabel={useAppText("delete")}
          onPress={remove}
        >
          <Trash2 width={18} height={18} color={atomColors.R70RossoCorsa} />
        </PressableIcon>
      </View>
      <SessionLogEntriesList groups={groups} singleSession />
    </Page>
  );
}

/**
 * The title takes all the free width, which pushes both icons to the right edge.
 */
const styles = StyleSheet.create({
  grey: { color: atomColors.N70DavysGray },
  heading: { flexDirection: "row", alignItems: "center", gap: 20 },
  title: { flex: 1 },
});
