import type { AvailabilityResult } from "#/offline/contract/availability";
import type { ExecutionMode, LabSessionSettings, SideIndex } from "#/offline/contract/labSettings";
import { executionFailure } from "#/offline/contract/LinguisticExecutionError";
import type { LinguisticPipeline, PipelineRequest } from "#/offline/contract/pipeline";
import type { PipelineExecutor } from "#/offline/contract/pipelineExecutor";
import { resolveTextLanguage } from "#/offline/adapters/textLanguage";
import type { LabAudio } from "./audio/LabAudio";
import { Conversation } from "./Conversation";
import { Hearing } from "./Hearing";
import { Interaction } from "./Interaction";
import type { Lab } from "./InteractionContext";
import type { OrchestratorCommands, ReplayOptions, StartOptions } from "./orchestratorContract";
import { PipelineSelector } from "./pipelines/PipelineSelector";
import { partsToReplay, replayBubble } from "./replayBubble";
import { breakOff } from "./segments/breakOff";
import type { ConversationSegment } from "./segments/ConversationSegment";
import { ConversationSegments } from "./segments/ConversationSegments";
import type { SpeechPlaybackQueue } from "./speech/SpeechPlaybackQueue";
import { Turns } from "./turns/Turns";

const GENERAL_FAILURE = "Unable to continue. Start or submit again.";

interface OrchestratorMeans {
  executor: PipelineExecutor;
  audio: LabAudio;
  speech: SpeechPlaybackQueue;
  /** Whether the device can run a pipeline. */
  offlineAvailability: (pipeline: LinguisticPipeline) => Promise<AvailabilityResult>;
}

/**
 * Runs the lab's conversation, one interaction at a time. A spoken sentence goes this way:
 * 1. `Hearing` sends the microphone's sound to the executor, and decides when a turn ends.
 * 2. The executor sends back texts. `WritingDown` makes segments of them, which the screen shows.
 * 3. `Translating` has each segment translated, and the speech of final ones made.
 * 4. After the turn `Speaking` mutes the microphone, plays the speech, and lets `Hearing` start the next turn.
 */
export class LinguisticOrchestrator implements OrchestratorCommands {
  readonly #lab: Lab;
  readonly #offlineAvailability: OrchestratorMeans["offlineAvailability"];
  #interaction?: Interaction;
  #interactions = 0;
  /** Former interactions have released the audio, and then all other resources. */
  #audioFreed: Promise<unknown> = Promise.resolve();
  #allFreed: Promise<unknown> = Promise.resolve();

  constructor({ executor, audio, speech, offlineAvailability }: OrchestratorMeans) {
    const conversation = new Conversation();
    this.#offlineAvailability = offlineAvailability;
    this.#lab = {
      conversation,
      segments: new ConversationSegments(),
      turns: new Turns(),
      executor,
      audio,
      speech,
      fail: (interaction, failure) => {
        const text = typeof failure === "string" ? failure : executionFailure(failure);
        if (!interaction.isOver) this.#end(false, text ?? GENERAL_FAILURE);
      },
      end: (interaction, withCue) => {
        if (!interaction.isOver) this.#end(withCue);
      },
    };
    speech.events = {
      onState: (segmentId, playback) => {
        if (playback === "played") this.#interaction?.replayed?.delete(segmentId);
        conversation.change(
          (segment) => segment.segmentId === segmentId && { playback },
          playback === "playing" ? { phase: "playback" } : {},
        );
      },
      onReady: () => void this.#interaction?.speaking.speak(),
      onFailure: (message) => this.#interaction && this.#lab.fail(this.#interaction, message),
    };
  }

  get state() {
    return this.#lab.conversation.state;
  }

  async checkAvailability(request: PipelineRequest): Promise<AvailabilityResult> {
    if (request.executionMode !== "offline") return { available: true, missing: [] };
    try {
      return await this.#offlineAvailability(PipelineSelector.select(request));
    } catch {
      return { available: false, missing: [], reason: "offline_unavailable" };
    }
  }

  async start(
    settings: LabSessionSettings,
    { text, sourceSide, executionMode = "online" }: StartOptions = {},
  ): Promise<void> {
    const pendingText = text?.trim();
    if (this.#interaction || pendingText === "") return;
    const input = pendingText === undefined ? "spoken" : "typed";
    const pipeline = PipelineSelector.select({
      purpose: "conversation",
      settings,
      input,
      sourceSide,
      executionMode,
    });
    const interaction = new Interaction(this.#lab, { settings, executionMode, input, pipeline });
    interaction.pendingText = pendingText;
    this.#lab.segments.reset();
    this.#begin(interaction, input === "spoken" ? sourceSide : undefined);
    try {
      if (input === "spoken") await this.#listen(interaction);
      else await this.#read(interaction);
    } catch (error) {
      this.#lab.fail(interaction, error);
    }
  }

  startManualSpeechTurn(
    settings: LabSessionSettings,
    sourceSide: SideIndex,
    executionMode?: ExecutionMode,
  ): Promise<void> {
    return this.start(settings, { sourceSide, executionMode });
  }

  async finishTurn(): Promise<void> {
    await this.#interaction?.hearing?.finishTurn();
  }

  async chooseTextLanguage(side: SideIndex, text?: string): Promise<void> {
    const interaction = this.#interaction;
    const sourceText = (text ?? interaction?.pendingText)?.trim();
    if (!interaction?.session || interaction.pendingText === undefined || !sourceText) return;
    interaction.pendingText = undefined;
    try {
      await this.#workOnText(interaction, side, sourceText);
    } catch (error) {
      this.#lab.fail(interaction, error);
    }
  }

  async replay(segment: ConversationSegment, options: ReplayOptions): Promise<void> {
    const { settings, executionMode = "online", playSource } = options;
    const parts = partsToReplay(this.#lab.conversation.segments, segment, playSource);
    if (!settings.automaticPlayback || parts.length === 0) return;
    const running = this.#interaction;
    if (running) {
      const isConversation = running.hearing && !running.isManual && running.session;
      if (!isConversation || !running.settings.automaticPlayback || running.replayed) return;
      const cultures = running.settings.languagePair.map(({ cultureCode }) => cultureCode);
      if (parts.every(({ language }) => cultures.includes(language)))
        return replayBubble(running, parts, options);
      this.#end();
    }
    const pipeline = PipelineSelector.select({ purpose: "synthesis", executionMode });
    const interaction = new Interaction(this.#lab, {
      settings,
      executionMode,
      input: "typed",
      pipeline,
    });
    this.#begin(interaction);
    await this.#allFreed;
    await replayBubble(interaction, parts, options);
    this.#lab.end(interaction);
  }

  interruptPlayback(): void {
    const interaction = this.#interaction;
    const isConversation = interaction?.hearing && !interaction.isManual;
    if (isConversation) interaction.speaking.interrupt();
    else if (this.#lab.conversation.segments.some(({ playback }) => playback === "playing"))
      this.#end();
  }

  async endSession(): Promise<void> {
    const { hearing, settings } = this.#interaction ?? {};
    const isSpeaking = ["initializing", "listening"].includes(this.state.get().phase);
    if (hearing && settings?.mode === "dictate" && isSpeaking) return hearing.finishTurn(true);
    this.#end(true);
    await this.#allFreed;
  }

  async stop(): Promise<void> {
    this.#end();
    await this.#allFreed;
  }

  clearHistory(): void {
    if (this.#interaction) return;
    this.#lab.speech.clearCache();
    this.#lab.conversation.clear();
  }

  async dispose(): Promise<void> {
    await this.stop();
    this.#lab.speech.clearCache();
  }

  #begin(interaction: Interaction, recordingSide?: SideIndex): void {
    const { conversation, turns } = this.#lab;
    this.#interaction = interaction;
    this.#interactions += 1;
    turns.reset(this.#interactions);
    conversation.closeBubbles();
    conversation.publish({
      active: true,
      manualTurn: interaction.isManual,
      recordingSide,
      input: interaction.input,
      phase: "initializing",
      turnSilence: undefined,
      error: undefined,
      textLanguageSelectionRequired: false,
      hasMissedSomebody: false,
      isLineSlow: false,
    });
  }

  async #listen(interaction: Interaction): Promise<void> {
    const hearing = new Hearing(interaction);
    interaction.hearing = hearing;
    const listen = async () => {
      await this.#audioFreed;
      if (!interaction.isOver) await hearing.listen();
    };
    const connect = async () => {
      await this.#open(interaction);
      hearing.connect();
    };
    await Promise.all([listen(), connect()]);
    // The turn may have ended while the connection was opening.
    if (interaction.isOver || hearing.closing || this.state.get().phase !== "initializing") return;
    this.#lab.conversation.publish({ phase: "listening" });
  }

  async #open(interaction: Interaction): Promise<void> {
    await this.#allFreed;
    if (!interaction.isOver) await interaction.openSession();
  }

  async #read(interaction: Interaction): Promise<void> {
    await this.#open(interaction);
    const { session, settings, pendingText = "" } = interaction;
    if (!session) return;
    const { languageDetection } = await this.#lab.executor
      .submitInput(session, { inputId: "text", value: { text: pendingText } })
      .output("languageTextDetector");
    if (interaction.isOver) return;
    if (typeof languageDetection?.language !== "string")
      throw new Error("Missing pipeline language evidence");
    const side = resolveTextLanguage(languageDetection, settings);
    if (side !== undefined) return this.chooseTextLanguage(side);
    this.#lab.conversation.publish({ phase: "processing", textLanguageSelectionRequired: true });
  }

  async #workOnText(interaction: Interaction, side: SideIndex, text: string): Promise<void> {
    const { conversation, turns, executor, segments, speech } = this.#lab;
    const { settings, translating, speaking } = interaction;
    const language = settings.languagePair[side].cultureCode;
    const segment = segments.create({
      turnId: turns.current,
      side,
      language: { status: "confirmed", language },
      sourceText: text,
      input: "typed",
    });
    turns.end(turns.current);
    conversation.publish({
      segments: [...conversation.segments, segment],
      textLanguageSelectionRequired: false,
    });
    const { segmentId, revision } = segment;
    const operation =
      settings.mode === "translate" || settings.automaticPlayback
        ? executor.submitInput(interaction.session!, {
            inputId: "sourceSegment",
            value: { text, language, segmentId, revision, final: true },
          })
        : undefined;
    await translating.translate(segment, operation);
    await speech.waitForPreparation();
    await speaking.speak();
    this.#lab.end(interaction);
  }

  /** On return the interaction is over and the state says so. Audio and session are released in the background. */
  #end(withCue = false, error?: string): void {
    const { conversation, audio, speech, executor } = this.#lab;
    const interaction = this.#interaction;
    if (!interaction) {
      if (this.state.get().phase === "error") conversation.publish({ phase: "idle" });
      return;
    }
    this.#interaction = undefined;
    interaction.close();
    const audioFreed = Promise.allSettled([audio.stop(withCue), speech.stop()]);
    const sessionClosed = executor.cancelSession(interaction.session);
    this.#audioFreed = Promise.all([this.#audioFreed, audioFreed]);
    this.#allFreed = Promise.allSettled([this.#allFreed, audioFreed, sessionClosed]);
    conversation.closeBubbles();
    conversation.publish({
      active: false,
      manualTurn: false,
      recordingSide: undefined,
      phase: error ? "error" : "idle",
      turnSilence: undefined,
      textLanguageSelectionRequired: false,
      // A manual turn checks only at its end whether something is missing, so this notice has to stay.
      hasMissedSomebody: interaction.isManual && this.state.get().hasMissedSomebody,
      isLineSlow: false,
      ...(error && { error }),
      segments: breakOff(conversation.segments),
    });
  }
}
