import type { AvailabilityResult } from "#/offline/contract/availability";
import type {
  ExecutionMode,
  LabSessionSettings,
  LinguisticMode,
  SideIndex,
} from "#/offline/contract/labSettings";
import type { PipelineRequest } from "#/offline/contract/pipeline";
import { hasOfflineText, type OfflineTextKey } from "#/offline/texts/offlineEnglish";
import type { KeyValueStorage } from "#/platform/storage/types";
import { Watched } from "#/platform/Watched";
import type { OrchestratorCommands } from "../orchestratorContract";
import type { ConversationSegment } from "../segments/ConversationSegment";
import { isTurnOpen } from "./interactionRules";
import { sessionSettings, type SessionPreference, type Surroundings } from "./surroundings";

/** Why something can't run on the device, and what helps. */
export interface OfflineNotice {
  reason: OfflineTextKey;
  /** Names of the models that are missing. */
  models: string[];
  unsupported?: AvailabilityResult["unsupported"];
}

interface DeskState extends SessionPreference {
  /** False while a change waits for the running interaction to end. */
  isReady: boolean;
  /** What stands in the text field. */
  text: string;
  /** Whose language the text is in, where the user was asked. */
  selectedSide?: SideIndex;
  notice?: OfflineNotice;
}

interface DeskMeans {
  lab: OrchestratorCommands;
  storage: Pick<KeyValueStorage, "getItem" | "setItem">;
  storeExecutionMode: (mode: ExecutionMode) => void;
}

interface SettingsChange {
  mode?: LinguisticMode;
  automaticPlayback?: boolean;
  executionMode?: ExecutionMode;
}

const MODE_KEY = "LinguisticMode";

/** What the user has typed and chosen in the lab, and the actions of its buttons. */
export class LabDesk {
  readonly state = new Watched<DeskState>({
    mode: "translate",
    automaticPlayback: true,
    isReady: true,
    text: "",
  });
  readonly lab: OrchestratorCommands;
  readonly #storage: DeskMeans["storage"];
  readonly #storeExecutionMode: DeskMeans["storeExecutionMode"];
  #surroundings?: Surroundings;
  /** Number of the latest request. Answers to older ones are dropped. */
  #check = 0;
  #change = 0;
  /** The user's own choice wins over the stored one, however late that is read. */
  #isTouched = false;
  /** The text sent last, and the number of segments before it. */
  #submitted?: { text: string; count: number };

  constructor({ lab, storage, storeExecutionMode }: DeskMeans) {
    this.lab = lab;
    this.#storage = storage;
    this.#storeExecutionMode = storeExecutionMode;
  }

  /** Returns a function that the screen calls when it closes. */
  open(): () => void {
    void this.#recallMode();
    const stopFollowing = this.lab.state.subscribe(() => this.#follow());
    return () => {
      stopFollowing();
      this.#check += 1;
      this.#change += 1;
      this.#isTouched = true;
    };
  }

  /** Lists that are fetched again bring the same languages in new objects: only what differs ends an interaction. */
  surround(surroundings: Surroundings): void {
    const isSame = JSON.stringify(surroundings) === JSON.stringify(this.#surroundings);
    this.#surroundings = surroundings;
    if (isSame) return;
    this.#check += 1;
    if (this.lab.state.get().active) void this.#afterStop();
    else this.#set({ notice: undefined });
  }

  async changeSettings({ executionMode, ...preference }: SettingsChange): Promise<void> {
    this.#isTouched = true;
    await this.#afterStop(() => {
      if (executionMode) this.#storeExecutionMode(executionMode);
      this.#set(preference);
      // If this fails, the choice holds until the app is closed.
      if (preference.mode) this.#storage.setItem(MODE_KEY, preference.mode).catch(() => undefined);
    });
  }

  /** Sends the typed text. Without one, starts to listen. */
  async start(): Promise<void> {
    const { text, selectedSide } = this.state.get();
    const isTyped = text.trim() !== "";
    const session = await this.#prepare({ input: isTyped ? "typed" : "spoken" });
    if (!session) return;
    const { settings, executionMode } = session;
    if (!isTyped) return this.lab.start(settings, { executionMode });
    const { segments, textLanguageSelectionRequired } = this.lab.state.get();
    this.#submitted = { text, count: segments.length };
    if (textLanguageSelectionRequired && selectedSide !== undefined)
      return this.lab.chooseTextLanguage(selectedSide, text);
    return this.lab.start(settings, { text, executionMode });
  }

  /** Ends the open turn, or starts a turn for this side alone. */
  async pressMicrophone(side: SideIndex): Promise<void> {
    const now = this.lab.state.get();
    if (isTurnOpen(now) && (now.recordingSide ?? side) === side) return this.lab.finishTurn();
    if (now.active) return;
    const session = await this.#prepare({ input: "spoken", sourceSide: side });
    if (session)
      await this.lab.startManualSpeechTurn(session.settings, side, session.executionMode);
  }

  async play(segment: ConversationSegment, playSource: boolean): Promise<void> {
    const settings = this.#settings();
    if (!settings?.automaticPlayback || !this.state.get().isReady) return;
    const executionMode = this.#surroundings?.executionMode;
    await this.lab.replay(segment, {
      playSource,
      settings,
      executionMode,
      confirmLanguage: (language) =>
        this.#canRun({ purpose: "synthesis", language, executionMode: executionMode ?? "online" }),
    });
  }

  type(text: string): void {
    this.#submitted = undefined;
    if (this.lab.state.get().active) void this.stop();
    this.#check += 1;
    this.#set({ text });
  }

  chooseSide(selectedSide: SideIndex): void {
    this.#check += 1;
    this.#set({ selectedSide });
  }

  /** Ends the session by its button. A dictation is first written down completely. */
  endSession(): void {
    this.#check += 1;
    void this.lab.endSession();
  }

  /** Ends everything at once. */
  stop(): Promise<void> {
    this.#check += 1;
    return this.lab.stop();
  }

  clear(): void {
    this.#submitted = undefined;
    void this.stop();
    this.lab.clearHistory();
    this.#set({ text: "" });
  }

  #settings(): LabSessionSettings | undefined {
    return this.#surroundings && sessionSettings(this.state.get(), this.#surroundings);
  }

  async #prepare(conversation: Pick<Conversation, "input" | "sourceSide">) {
    const settings = this.#settings();
    const executionMode = this.#surroundings?.executionMode;
    if (!settings || !executionMode) return undefined;
    const request = { purpose: "conversation" as const, settings, executionMode, ...conversation };
    if (!(await this.#canRun(request))) return undefined;
    this.#isTouched = true;
    return { settings, executionMode };
  }

  async #canRun(request: PipelineRequest): Promise<boolean> {
    if (!this.state.get().isReady) return false;
    const check = ++this.#check;
    const { available, reason, missing, unsupported } = await this.lab.checkAvailability(request);
    if (check !== this.#check) return false;
    const notice: OfflineNotice = {
      reason: hasOfflineText(reason) ? reason : "offline_unavailable",
      models: missing.map(({ name }) => name),
      unsupported,
    };
    this.#set({ notice: available ? undefined : notice });
    return available;
  }

  async #afterStop(apply = () => {}): Promise<void> {
    const change = ++this.#change;
    const isBusy = this.lab.state.get().active || !this.state.get().isReady;
    // Buttons that are off for a moment would lose the keyboard's focus.
    if (isBusy) this.#set({ isReady: false });
    const stopped = this.stop();
    if (isBusy) await stopped;
    if (change !== this.#change) return;
    apply();
    this.#set({ isReady: true, notice: undefined });
  }

  #follow(): void {
    const { segments, textLanguageSelectionRequired } = this.lab.state.get();
    if (!textLanguageSelectionRequired && this.state.get().selectedSide !== undefined)
      this.#set({ selectedSide: undefined });
    const submitted = this.#submitted;
    const hasArrived = segments
      .slice(submitted?.count)
      .some(({ committed, sourceText }) => committed && sourceText === submitted?.text.trim());
    if (!submitted || !hasArrived) return;
    this.#submitted = undefined;
    if (this.state.get().text === submitted.text) this.#set({ text: "" });
  }

  async #recallMode(): Promise<void> {
    const mode = await this.#storage.getItem(MODE_KEY).catch(() => null);
    if (!this.#isTouched && (mode === "translate" || mode === "dictate")) this.#set({ mode });
  }

  #set(change: Partial<DeskState>): void {
    this.state.set({ ...this.state.get(), ...change });
  }
}

type Conversation = Extract<PipelineRequest, { purpose: "conversation" }>;
