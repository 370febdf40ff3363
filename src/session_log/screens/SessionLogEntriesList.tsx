/*
 * Draws log entries grouped by day, either as days that fold or, for a single session, as plain
 * entries without headings. The list keeps which days are open; a heading only reports a press. An
 * open day mounts its entries and a closed one unmounts them, so each opening draws them anew. The
 * display mode comes from the user's settings in the store.
 */
import ChevronDown from "lucide-react-native/icons/chevron-down";
import { type ReactNode, useDeferredValue, useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import Animated, { useAnimatedStyle, withTiming } from "react-native-reanimated";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { useAppSelector } from "#/state/storeAccess";
import { useDateText } from "#/texts/useDateText";
import type { GroupedSessionLogEntry, SessionLogDayGroup } from "../sessionLogGroups";
import { selectSessionLoggingUserSettings } from "../sessionLoggingSection";
import type { SessionLogDisplayMode } from "../sessionLoggingState";
import { SessionLogEntryCard } from "./SessionLogEntryCard";

interface SessionLogEntriesListProps {
  groups: SessionLogDayGroup[];
  /** Drawn at the right of a day's heading. */
  actions?: (group: SessionLogDayGroup) => ReactNode;
  /** No headings, and nothing folded away. */
  singleSession?: boolean;
}

/**
 * The day's time as text serves as React key and as key in openDays, so a day stays open when
 * grouping again makes new Date objects.
 */
const keyOf = ({ day }: SessionLogDayGroup) => day.toISOString();

/** The log's days, which can be opened and closed. At first only the newest is open. */
export function SessionLogEntriesList(props: SessionLogEntriesListProps) {
  const { groups, actions, singleSession = false } = props;
  const { displayMode } = useAppSelector(selectSessionLoggingUserSettings);
  /** Days that the user has opened or closed, and those that came up as the newest. */
  const [openDays, setOpenDays] = useState<Record<string, boolean>>({});
  // Relies on groups being sorted with the newest day first. It is undefined for an empty log.
  const newest = groups[0] && keyOf(groups[0]);
  // Setting state while rendering makes React render again at once, before the children are drawn,
  // so the newest day does not appear closed first. The check for undefined ends the loop and
  // respects the user: a newest day that was closed holds false and stays closed. When a new day
  // begins, it opens as well, and the former newest stays as it was.
  if (newest && openDays[newest] === undefined) setOpenDays({ ...openDays, [newest]: true });

  return groups.map((group) => {
    const key = keyOf(group);
    // With openDays at { tuesday: true }, Tuesday is open and Monday, which has no record, is
    // closed. A single session ignores the record.
    const isOpen = singleSession || (openDays[key] ?? false);
    return (
      <View key={key} style={styles.day}>
        {!singleSession && (
          <View style={styles.heading}>
            <DayHeading
              day={group.day}
              isOpen={isOpen}
              onPress={() => setOpenDays({ ...openDays, [key]: !isOpen })}
            />
            {actions?.(group)}
          </View>
        )}
        {isOpen && <DayEntries entries={group.entries} displayMode={displayMode} />}
      </View>
    );
  });
}

/** Enough entries to fill any screen. */
const SHOWN_AT_ONCE = 20;

interface DayEntriesProps {
  entries: GroupedSessionLogEntry[];
  displayMode: SessionLogDisplayMode;
}

/** Draws a long day's first entries at once, and the rest right after. */
function DayEntries({ entries, displayMode }: DayEntriesProps) {
  // The second argument counts for the first render only: a day with 50 entries starts with 20,
  // and React then draws all 50 in a render that can be interrupted. Later changes to the entries
  // are deferred too, with the former list shown meanwhile.
  const drawn = useDeferredValue(entries, entries.slice(0, SHOWN_AT_ONCE));
  return drawn.map((entry) => (
    <SessionLogEntryCard key={entry.id} entry={entry} displayMode={displayMode} />
  ));
}

function DayHeading(props: { day: Date; isOpen: boolean; onPress: () => void }) {
  const { day, isOpen, onPress } = props;
  const text = useDateText()(day, "PPP");
  // The chevron turns by half a circle within 150 ms whenever isOpen changes.
  const turning = useAnimatedStyle(() => ({
    transform: [{ rotate: withTiming(isOpen ? "180deg" : "0deg", { duration: 150 }) }],
  }));
  return (
    <Pressable
      role="button"
      aria-label={text}
      aria-expanded={isOpen}
      onPress={onPress}
      style={styles.fold}
    >
      <Animated.View style={turning}>
        <ChevronDown width={16} height={16} color={atomColors.N90EerieBlack} />
      </Animated.View>
      <AppTextBoldSecondary numberOfLines={2} style={styles.date}>
        {text}
      </AppTextBoldSecondary>
    </Pressable>
  );
}

/**
 * Within a heading the fold takes the free width, so most of the row can be pressed and the
 * actions sit at its right.
 */
const styles = StyleSheet.create({
  day: {
    paddingVertical: 12,
    borderBottomWidth: 1,
    borderBottomColor: atomColors.N30Platinum,
  },
  heading: { flexDirection: "row", alignItems: "center" },
  fold: {
    flex: 1,
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
    minHeight: MIN_PRESSABLE_SIZE,
  },
  date: { flex: 1 },
});
