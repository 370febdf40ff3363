/*
 * Shows the log of the active sessions grouped by day, with a menu button for each day and
 * shortcuts in the navigation header. Entries come from the store, are grouped in a memo and go to
 * the list, which gets the day menu as a render callback. The menu button doesn't change the log
 * itself: it dispatches an action that opens a bottom sheet for that day. Availability of the
 * feature decides between the page and the no-access view, while the enabled setting affects just
 * the pill above the title.
 */
import { useNavigation } from "@react-navigation/native";
import Archive from "lucide-react-native/icons/archive";
import Ellipsis from "lucide-react-native/icons/ellipsis-vertical";
import Settings from "lucide-react-native/icons/settings";
import { useLayoutEffect, useMemo } from "react";
import { StyleSheet, View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import type { Icon } from "#/design/icons/Icon";
import { Page } from "#/design/page/Page";
import { NoAccess } from "#/design/states/NoAccess";
import { AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize } from "#/design/tokens/sizes";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { openSessionActionsBottomSheet } from "#/state/uiSection";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { useDateText } from "#/texts/useDateText";
import { getSessionLogDayKey } from "../sessionLogEntries";
import { groupSessionLogEntries, type SessionLogDayGroup } from "../sessionLogGroups";
import {
  selectIsSessionLogRead,
  selectSessionLogEntriesForActiveSessions,
} from "../sessionLoggingSection";
import { useSessionLogging } from "../useSessionLogging";
import { SessionLogEntriesList } from "./SessionLogEntriesList";
import { SessionLogStatusPill } from "./SessionLogStatusPill";

/** Shows what was translated, day by day. */
export function SessionLogScreen() {
  const navigation = useNavigation<AppNavigation>();
  // These are separate conditions: with logging off but the feature available, entries that were
  // logged earlier can still be read here.
  const { enabled, featureAvailable } = useSessionLogging();
  const entries = useAppSelector(selectSessionLogEntriesForActiveSessions);
  // Grouping sorts and copies the entries, so it is repeated only when the selector returns
  // another array.
  const groups = useMemo(() => groupSessionLogEntries(entries), [entries]);
  // Until this is true, neither the list nor the empty message is shown. Otherwise the page could
  // claim that the log is empty before its entries are there.
  const isRead = useAppSelector(selectIsSessionLogRead);
  const emptyText = useAppText("sessionLog_emptyState");
  const title = useAppText("sessionLog_title");
  const description = useAppText("sessionLog_description");

  // A layout effect sets the buttons before the screen is painted, so the header doesn't visibly
  // change. Passing undefined takes them away again if the feature becomes unavailable.
  useLayoutEffect(() => {
    navigation.setOptions({ headerRight: featureAvailable ? () => <HeaderButtons /> : undefined });
  }, [navigation, featureAvailable]);

  // This return has to stay below the hooks, since skipping some of them on a render would break
  // React's hook order.
  if (!featureAvailable) return <NoAccess />;
  return (
    <Page title={title} aboveTitle={!enabled && <SessionLogStatusPill />}>
      <AppTextSecondary style={styles.description}>{description}</AppTextSecondary>
      {isRead && groups.length === 0 && (
        <View style={styles.empty}>
          <AppTextSecondary style={styles.emptyText}>{emptyText}</AppTextSecondary>
        </View>
      )}
      {isRead && (
        <SessionLogEntriesList
          groups={groups}
          actions={(group) => <DayMenuButton group={group} />}
        />
      )}
    </Page>
  );
}

/**
 * The header renders this through the headerRight option and not as a child of the page, so the
 * buttons get navigation from the hook and not from props.
 */
function HeaderButtons() {
  return (
    <View style={styles.buttons}>
      <HeaderButton
        icon={Archive}
        textKey="sessionLog_savedSessionsTitle"
        route={Routes.SessionLogArchive}
      />
      <HeaderButton
        icon={Settings}
        textKey="accessibility_settings"
        route={Routes.SessionLoggingSettings}
        pressAreaAlignment={PressAreaAlignment.Right}
      />
    </View>
  );
}

interface HeaderButtonProps {
  icon: Icon;
  textKey: AppTextKey;
  /**
   * Limiting this to two literal routes lets navigate be called without parameters for either of
   * them.
   */
  route: "SessionLogArchive" | "SessionLoggingSettings";
  pressAreaAlignment?: PressAreaAlignment;
}

/**
 * The icon is renamed to a capitalized name so that JSX treats it as a component.
 */
function HeaderButton({ icon: Glyph, textKey, route, pressAreaAlignment }: HeaderButtonProps) {
  const navigation = useNavigation<AppNavigation>();
  const { isTablet } = useMediaQueries();
  // One size serves both the pressable and the glyph, so they stay in step on tablets and phones.
  const size = getHeaderIconSize(isTablet, 22);
  return (
    <PressableIcon
      iconWidth={size}
      pressAreaAlignment={pressAreaAlignment}
      accessibilityLabel={useAppText(textKey)}
      onPress={() => navigation.navigate(route)}
    >
      <Glyph width={size} height={size} color={atomColors.N90EerieBlack} />
    </PressableIcon>
  );
}

function DayMenuButton({ group }: { group: SessionLogDayGroup }) {
  const dispatch = useAppDispatch();
  // The day is the time of the group's first entry. Its text is both the title of the sheet and
  // part of the button's accessibility label.
  const groupTitle = useDateText()(group.day, "PPP");
  // This is the plain calendar key, such as "2026-03-09". Stored days of an organization have its
  // id appended, as in "2026-03-09.1", so the key names what stands under the heading and not
  // necessarily one stored day.
  const sessionId = getSessionLogDayKey(group.day);
  // The placeholder in this text is called email; here it receives the day's title, so that the
  // menus of different days can be told apart by a screen reader.
  const moreActions = useAppText("userManagement_moreActions");
  const openMenu = () => {
    amplitudeLogger.logSessionLogActionsOpened();
    dispatch(openSessionActionsBottomSheet({ groupTitle, sessionId }));
  };
  return (
    <PressableIcon
      iconWidth={20}
      pressAreaAlignment={PressAreaAlignment.Right}
      accessibilityLabel={fillPlaceholders(moreActions, { email: groupTitle })}
      onPress={openMenu}
    >
      <Ellipsis width={20} height={20} color={atomColors.N90EerieBlack} />
    </PressableIcon>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: "row", gap: 20 },
  description: { color: atomColors.N70DavysGray, marginBottom: 12 },
  empty: {
    marginTop: 12,
    padding: 24,
    borderWidth: 1,
    borderRadius: 16,
    borderColor: atomColors.N40LightGray,
  },
  emptyText: { textAlign: "center", color: atomColors.N70DavysGray },
});
