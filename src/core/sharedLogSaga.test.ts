// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from "vitest";
import { setUserInfo } from "#/organization/accountSection";
import type { UserInfo } from "#/services/records";
import type { NewSessionLogEntry } from "#/session_log/sessionLogEntries";
import {
  clearEntries,
  deleteStoredSession,
  logEntry,
  saveCurrentSession,
  selectSessionLogEntries,
  selectSessionLoggingStoredSessions,
  setClearOnSignOutEnabled,
  setSessionLoggingEnabled,
} from "#/session_log/sessionLoggingSection";
import { signOut } from "#/state/signOut";
import { createAppStore } from "./createAppStore";
import { stateRestored } from "./savedState/earlyActions";
import { sharedLogSaga } from "./sharedLogSaga";

type Listener = (message: unknown) => void;
const tabs = vi.hoisted(() => ({ speaking: 0, listeners: [] as Listener[] }));
vi.mock("#/platform/otherTabs", () => ({
  otherTabs: {
    tell: (message: unknown) => {
      const { speaking, listeners } = tabs;
      listeners.forEach((listener, tab) => {
        if (tab === speaking) return;
        tabs.speaking = tab;
        listener(structuredClone(message));
      });
      tabs.speaking = speaking;
    },
    subscribe: (listener: Listener) => {
      tabs.listeners.push(listener);
      return () => {};
    },
  },
}));

beforeEach(() => void (tabs.listeners.length = 0));

function openTab(userId = "anna", isRestored = true) {
  const { store, runSaga } = createAppStore();
  const tab = tabs.listeners.length;
  runSaga(sharedLogSaga);
  const restore = () => store.dispatch(stateRestored((state) => state));
  store.dispatch(setUserInfo({ id: userId } as UserInfo));
  if (isRestored) restore();
  return {
    restore,
    dispatch: (action: Parameters<typeof store.dispatch>[0]) => {
      tabs.speaking = tab;
      store.dispatch(action);
    },
    say: (sourceText: string) => {
      tabs.speaking = tab;
      store.dispatch(
        logEntry({ sourceText, createdAt: new Date().toISOString() } as NewSessionLogEntry),
      );
    },
    said: () => selectSessionLogEntries(store.getState()).map(({ sourceText }) => sourceText),
    saved: () => selectSessionLoggingStoredSessions(store.getState()),
    log: () => store.getState().sessionLogging,
  };
}

it("makes every change in all tabs of the same user", () => {
  const [one, other, stranger] = [openTab(), openTab(), openTab("bo")];
  one.say("Sit down");
  other.say("Does it hurt?");
  expect(one.said()).toEqual(["Sit down", "Does it hurt?"]);
  expect(other.log().sessions).toEqual(one.log().sessions);
  expect(stranger.said()).toEqual([]);

  other.dispatch(saveCurrentSession());
  expect(one.saved()).toEqual(other.saved());
  one.dispatch(deleteStoredSession(one.saved()[0]!.id));
  expect(other.saved()).toEqual([]);

  one.say("Breathe in");
  other.dispatch(clearEntries());
  one.dispatch(setSessionLoggingEnabled(false));
  other.say("Breathe out");
  expect([one.said(), other.said()]).toEqual([[], []]);
});

it("adds to a log that is still being read what was said meanwhile", () => {
  const [one, late] = [openTab(), openTab("anna", false)];
  one.say("Sit down");
  expect(late.said()).toEqual([]);
  late.restore();
  expect(late.said()).toEqual(["Sit down"]);
});

it("deletes in every tab what a sign-out deletes", () => {
  const [one, other, stranger] = [openTab(), openTab(), openTab("bo")];
  stranger.say("Stand up");
  one.say("Sit down");
  one.dispatch(setClearOnSignOutEnabled(true));
  one.dispatch(signOut());
  expect([one.said(), other.said(), stranger.said()]).toEqual([[], [], ["Stand up"]]);
});
