/*
 * Drives a LabDesk through its public methods against a mocked orchestrator and a mocked storage,
 * and checks which commands go out and what the desk's state holds afterwards. The lab's state is
 * a real Watched, so publishing to it plays the orchestrator's part and also wakes the desk's own
 * subscription. A test sets up what the lab reports, acts on the desk, and then reads the mocks or
 * the state. Where order matters, promises are held open by hand, so that a second wish can
 * overtake the first.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { AvailabilityResult } from "#/offline/contract/availability";
import { Watched } from "#/platform/Watched";
import {
  initialState,
  type OrchestratorCommands,
  type OrchestratorState,
} from "../orchestratorContract";
import type { ConversationSegment } from "../segments/ConversationSegment";
import { LabDesk } from "./LabDesk";
import type { Surroundings } from "./surroundings";

const english = { name: "English", cultureCode: "en-US", translationCode: "en" };
const swedish = { name: "Swedish", cultureCode: "sv-SE", translationCode: "sv" };
const surroundings: Surroundings = {
  languagePair: [english, swedish],
  executionMode: "online",
  speechInput: [true, true],
  speechOutput: true,
  silenceTimeoutMs: 4000,
  excludeNoiseFromTurnSilence: true,
};
const available: AvailabilityResult = { available: true, missing: [] };

const state = new Watched<OrchestratorState>(initialState);
/**
 * Merges into what is already there, so fields published earlier in a test stay until they are
 * named again.
 */
const publish = (change: Partial<OrchestratorState>) => state.set({ ...state.get(), ...change });
/**
 * The mocks for start and stop also move active, because the desk reads it to decide whether
 * something must be stopped first.
 */
const lab = {
  state,
  checkAvailability: vi.fn(async () => available),
  start: vi.fn(async () => publish({ active: true, phase: "initializing" })),
  startManualSpeechTurn: vi.fn(),
  finishTurn: vi.fn(),
  chooseTextLanguage: vi.fn(),
  replay: vi.fn(),
  interruptPlayback: vi.fn(),
  endSession: vi.fn(),
  stop: vi.fn(async () => publish({ active: false, phase: "idle" })),
  clearHistory: vi.fn(),
  dispose: vi.fn(),
} satisfies OrchestratorCommands;
const storage = { getItem: vi.fn(), setItem: vi.fn() };
const storeExecutionMode = vi.fn();

/**
 * The surroundings come before any action, since the desk starts nothing without them.
 */
function openDesk(surrounded: Partial<Surroundings> = {}) {
  const desk = new LabDesk({ lab, storage, storeExecutionMode });
  desk.surround({ ...surroundings, ...surrounded });
  desk.open();
  return desk;
}

// Clearing forgets the calls but keeps replaced implementations, so the answers of the storage and
// of the availability check are set anew.
beforeEach(() => {
  vi.clearAllMocks();
  state.set(initialState);
  storage.getItem.mockResolvedValue(null);
  storage.setItem.mockResolvedValue(undefined);
  lab.checkAvailability.mockResolvedValue(available);
});

/**
 * The cast is enough here: these two fields are what the desk compares when it looks for a sent
 * text.
 */
const written = (sourceText: string, committed = true) =>
  ({ sourceText, committed }) as ConversationSegment;

it("keeps a sent text until it stands in the conversation, and what was changed meanwhile", async () => {
  const desk = openDesk();
  publish({ segments: [written("Hello")] });
  desk.type(" Hello ");
  await desk.start();
  expect(lab.start).toHaveBeenCalledWith(expect.anything(), {
    text: " Hello ",
    executionMode: "online",
  });
  // One segment stood there at the start, so the search begins at index 1. The old Hello is passed
  // over and the new one isn't committed yet.
  publish({ segments: [written("Hello"), written("Hello", false)] });
  expect(desk.state.get().text).toBe(" Hello ");
  // Now the segment at index 1 is committed, and it equals the sent text once that is trimmed.
  publish({ segments: [written("Hello"), written("Hello")] });
  expect(desk.state.get().text).toBe("");

  // Typing stops an active session, so this one is ended first.
  publish({ active: false });
  desk.type("One");
  await desk.start();
  // Typing forgets what was sent, so the arrival of One must not empty the field.
  desk.type("Two");
  publish({ segments: [written("One")] });
  expect(desk.state.get().text).toBe("Two");
});

it("applies a change once what runs has ended, and only the latest one", async () => {
  const desk = openDesk();
  await desk.start();
  // Holds the resolver of each stop, so the test decides when the lab has ended.
  const stops: (() => void)[] = [];
  lab.stop.mockImplementation(() => new Promise<void>((resolve) => stops.push(resolve)));
  void desk.changeSettings({ executionMode: "offline" });
  const last = desk.changeSettings({ mode: "dictate" });
  expect(desk.state.get()).toMatchObject({ isReady: false, mode: "translate" });
  stops[0]!();
  // Lets the first change resume. It finds that its number is 1 while the latest is 2, and returns
  // without applying anything or making the desk ready.
  await Promise.resolve();
  expect(desk.state.get().isReady).toBe(false);
  stops[1]!();
  await last;
  expect(storeExecutionMode).not.toHaveBeenCalled();
  expect(desk.state.get()).toMatchObject({ isReady: true, mode: "dictate" });
  expect(storage.setItem).toHaveBeenCalledWith("LinguisticMode", "dictate");
});

it("tells why the device can't, unless something else was wanted meanwhile", async () => {
  const desk = openDesk({ executionMode: "offline" });
  // A reason without an offline text falls back to offline_unavailable.
  lab.checkAvailability.mockResolvedValue({ available: false, missing: [], reason: "Nonsense" });
  await desk.start();
  expect(desk.state.get().notice).toEqual({ reason: "offline_unavailable", models: [] });
  expect(lab.start).not.toHaveBeenCalled();

  // Different surroundings clear the notice at once, as nothing is running.
  desk.surround({ ...surroundings, silenceTimeoutMs: 300 });
  expect(desk.state.get().notice).toBeUndefined();
  const overtaken = desk.start();
  // The check is still under way. Typing raises the request number, so the negative answer is
  // dropped and leaves no notice.
  desk.type("Hello");
  await overtaken;
  expect(desk.state.get().notice).toBeUndefined();
});

// The columns are a name, what the lab reports, the side pressed, and the command expected.
// Without a recordingSide the pressed side counts as the one recording. With side 0 recording, a
// press on side 1 does nothing, because the lab is active.
it.each<[string, Partial<OrchestratorState>, 0 | 1, "finishTurn" | "startManualSpeechTurn" | null]>(
  [
    ["nobody speaks", {}, 1, "startManualSpeechTurn"],
    ["either may speak", { active: true, input: "spoken", phase: "listening" }, 1, "finishTurn"],
    [
      "this side speaks",
      { active: true, input: "spoken", phase: "listening", recordingSide: 1 },
      1,
      "finishTurn",
    ],
    [
      "the other one speaks",
      { active: true, input: "spoken", phase: "listening", recordingSide: 0 },
      1,
      null,
    ],
    ["a turn is worked on", { active: true, input: "spoken", phase: "processing" }, 1, null],
  ],
)("a side's microphone while %s", async (_, now, side, expected) => {
  const desk = openDesk();
  publish(now);
  await desk.pressMicrophone(side);
  const called = (["finishTurn", "startManualSpeechTurn"] as const).filter(
    (name) => lab[name].mock.calls.length > 0,
  );
  // Comparing the whole list also proves that the other command wasn't called.
  expect(called).toEqual(expected ? [expected] : []);
});

it("goes on while the same languages are read again, and ends with another one or another organization", async () => {
  const desk = openDesk();
  await desk.start();
  // New objects with equal content give the same JSON, so nothing is stopped.
  desk.surround({ ...surroundings, languagePair: [{ ...english }, { ...swedish }] });
  expect(lab.stop).not.toHaveBeenCalled();
  desk.surround({ ...surroundings, organizationId: 2 });
  expect(lab.stop).toHaveBeenCalledOnce();
});

it("remembers the mode, but not over one that was chosen meanwhile", async () => {
  storage.getItem.mockResolvedValue("dictate");
  const desk = openDesk();
  await vi.waitFor(() => expect(desk.state.get().mode).toBe("dictate"));
  const other = openDesk();
  // Changing another setting also counts as a choice, so the stored mode that arrives afterwards
  // is ignored.
  void other.changeSettings({ automaticPlayback: false });
  // A timer runs after the pending promises. Without it the check could pass before the stored
  // mode had been read.
  await new Promise((resolve) => setTimeout(resolve));
  expect(other.state.get().mode).toBe("translate");
});

it("asks which language a text is in, and sends it with the answer", async () => {
  const desk = openDesk();
  desk.type("Chat");
  await desk.start();
  publish({ input: "typed", textLanguageSelectionRequired: true });
  // With a side chosen, the second start answers the lab's question instead of starting a new
  // session.
  desk.chooseSide(1);
  await desk.start();
  expect(lab.chooseTextLanguage).toHaveBeenCalledWith(1, "Chat");
  publish({ textLanguageSelectionRequired: false });
  expect(desk.state.get().selectedSide).toBeUndefined();
});
