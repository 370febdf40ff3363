import { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import { type Clock, orNothingAfter } from "#/platform/scheduling/clock";
import type { SessionLogTranslation } from "#/session_log/logTranslationToSession";
import type { TranslationMethod } from "#/session_log/sessionLogEntries";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";
import type { ConversationLog } from "../ConversationLog";
import { hearSpeech, hearTurn, stateByTranslation } from "./heardTurns";
import type { HandsFreeRecognitionPayload, HandsFreeTurnFinalizedPayload } from "../hub/protocol";
import { hasClauses } from "./textPieces";
import {
  calmHighlights,
  changePart,
  changeTurn,
  createTurnId,
  dropDraft,
  findTurn,
  findTurnByBackendId,
  type HandsFreeConversationTurn,
  silentTalk,
  type Talk,
  type TalkSetting,
  type TurnPart,
} from "./turns";
import {
  resolveTurnClauses,
  translateText,
  type Translating,
  verifyTurnSegments,
  type Wording,
} from "./verifiedClauses";
import { writeTurn } from "./writtenTurns";

const HIGHLIGHT_MS = 1000;
const CHECK_LIMIT_MS = 5000;
/** After this time the bubble counts as failed and offers another try. */
const TRANSLATION_LIMIT_MS = 15_000;

type WriteLog = (translation: SessionLogTranslation) => void;

interface TranscriptMeans {
  clock: Clock;
  translating: Translating;
  /** The session log of the present user. Writing may fail. */
  openLog(): WriteLog;
  log: Pick<ConversationLog, "countSpeaker" | "countTurn" | "reportVerified">;
  onChange(): void;
}

/** Keeps the bubbles of a screen. Compares their texts with the verified phrases, and logs them. */
export class Transcript {
  #talk = silentTalk;
  readonly #checks = new Map<string, Promise<void>>();
  readonly #logged = new Set<string>();
  /** The hub session that first used a turn's id. */
  readonly #namers = new Map<string, string>();
  /** The log of the conversation's user, who may have signed out before the last texts are checked. */
  #writeLog: WriteLog = () => {};

  constructor(private readonly means: TranscriptMeans) {}

  get talk(): Talk {
    return this.#talk;
  }

  change(rule: (talk: Talk) => Talk): void {
    const next = rule(this.#talk);
    if (next === this.#talk) return;
    this.#talk = next;
    this.means.onChange();
  }

  /** Gives a turn's unique name in the app, since each session of a hub may number its turns anew. */
  nameTurn(event: { turnId?: string | null; sessionId?: string | null }): string {
    const turnId = event.turnId || createTurnId(this.means.clock.now());
    const sessionId = event.sessionId ?? "";
    const namer = this.#namers.get(turnId) ?? sessionId;
    this.#namers.set(turnId, namer);
    return namer === sessionId ? turnId : `${turnId} ${sessionId}`;
  }

  hearSpeech(heard: HandsFreeRecognitionPayload, setting: TalkSetting): void {
    this.change((talk) => hearSpeech(talk, heard, setting));
  }

  /** Takes a finished turn or its correction. Gives its part of the bubble, or undefined if it has no text. */
  hearTurn(heard: HandsFreeTurnFinalizedPayload, setting: TalkSetting): TurnPart | undefined {
    const { talk, part } = hearTurn(this.#talk, heard, setting);
    this.change(() => talk);
    const turn = part && findTurnByBackendId(talk, part.backendTurnId);
    if (!turn) return undefined;
    const { from, into } = turn;
    const cultures = {
      from: heard.sourceCultureCode || from.speechCultureCode,
      into: heard.targetCultureCode || into.speechCultureCode,
    };
    const method = heard.translationMethod ?? "machine";
    this.means.log.countSpeaker(turn.speaker);
    this.means.log.countTurn(part, cultures, method);
    const wording = { from, into, cultures };
    this.#checks.set(
      part.backendTurnId,
      this.#check(part, turn, wording, method, setting.checksPhrases),
    );
    return part;
  }

  /** Completes when all parts of the turn's bubble are checked, also those that join it meanwhile. */
  async whenChecked(backendTurnId: string): Promise<void> {
    const parts = findTurnByBackendId(this.#talk, backendTurnId)?.parts ?? [];
    await Promise.all(parts.map((part) => this.#checks.get(part.backendTurnId)));
    const current = findTurnByBackendId(this.#talk, backendTurnId)?.parts ?? [];
    if (current.length > parts.length) await this.whenChecked(backendTurnId);
  }

  /** Shows a typed text at once, and translates it. Gives its bubble once that has a translation. */
  submit(
    text: string,
    role: LiveTranslateRole,
    setting: TalkSetting,
  ): Promise<HandsFreeConversationTurn | undefined> {
    const sourceText = text.trim();
    if (!sourceText) return Promise.resolve(undefined);
    const turn = writeTurn({ speaker: role, sourceText }, setting);
    this.#add(turn);
    return this.translate(turn.id);
  }

  /**
   * Keeps the text of a sentence that was broken off, to be translated only on request. Gives false if there is no text
   * in either language.
   */
  breakOff(setting: TalkSetting): boolean {
    const { draft } = this.#talk;
    this.change(dropDraft);
    if (!draft?.languageCode || !draft.sourceText) return false;
    this.#add({ ...writeTurn(draft, setting), state: "brokenOff" });
    return true;
  }

  /** Translates the parts of a bubble that have no translation. */
  async translate(turnId: string): Promise<HandsFreeConversationTurn | undefined> {
    const turn = findTurn(this.#talk, turnId);
    if (!turn || turn.state === "translating") return undefined;
    this.change((talk) => changeTurn(talk, turnId, (it) => ({ ...it, state: "translating" })));
    const missing = turn.parts.filter(({ translatedText }) => !translatedText);
    await Promise.all(missing.map((part) => this.#translatePart(part, turn)));
    this.change((talk) => changeTurn(talk, turnId, stateByTranslation));
    const translated = findTurn(this.#talk, turnId);
    return translated?.state === "finalized" ? translated : undefined;
  }

  /** To be called when a conversation starts. Its texts don't join older bubbles. */
  begin(): void {
    this.#writeLog = this.means.openLog();
    this.change((talk) => ({ ...talk, openTurnId: undefined }));
  }

  #add(turn: HandsFreeConversationTurn): void {
    this.means.log.countSpeaker(turn.speaker);
    this.change((talk) => ({ ...talk, turns: [...talk.turns, turn], openTurnId: undefined }));
  }

  /** Compares a turn with the verified phrases, and logs it. Its translation isn't spoken before. */
  async #check(
    part: TurnPart,
    turn: HandsFreeConversationTurn,
    wording: Wording,
    method: TranslationMethod,
    checksPhrases: boolean,
  ) {
    const isTranscriber = turn.recognizerMode === HandsFreeRecognizerMode.ConversationTranscriber;
    const isVerified = part.translatedSegments.some(({ verified }) => verified);
    const isWanted =
      checksPhrases &&
      (isTranscriber ? !isVerified && part.sourceSegments.length > 1 : hasClauses(part));
    const check = isTranscriber ? resolveTurnClauses : verifyTurnSegments;
    const { clock, translating } = this.means;
    const writeLog = this.#writeLog;
    const checking = () => orNothingAfter(clock, CHECK_LIMIT_MS, check(part, wording, translating));
    const checked = (isWanted && (await checking().catch(() => undefined))) || part;
    // The hub may have corrected the turn meanwhile.
    if (checked !== part)
      this.change((talk) =>
        changePart(talk, part.backendTurnId, (current) => (current === part ? checked : current)),
      );
    const shown = findTurnByBackendId(this.#talk, part.backendTurnId);
    if (shown)
      this.means.log.reportVerified(shown, wording.cultures, isWanted ? undefined : method);
    if (checked.translatedSegments.some(({ highlightedVerified }) => highlightedVerified))
      clock.after(HIGHLIGHT_MS, () =>
        this.change((talk) => calmHighlights(talk, part.backendTurnId)),
      );
    this.#log(checked, turn, writeLog);
  }

  async #translatePart(part: TurnPart, { from, into }: HandsFreeConversationTurn): Promise<void> {
    const { backendTurnId, sourceText } = part;
    const { clock, translating, openLog } = this.means;
    const writeLog = openLog();
    const translation = translateText(sourceText, from, into, {
      ...translating,
      // Without this limit, a search that hangs would hold back a finished translation.
      findVerified: (...phrase) =>
        orNothingAfter(clock, CHECK_LIMIT_MS, translating.findVerified(...phrase)),
    });
    const found = await orNothingAfter(clock, TRANSLATION_LIMIT_MS, translation).catch(
      () => undefined,
    );
    if (!found) return;
    const { verified, text } = found;
    const segment = { backendTurnId, verified, highlightedVerified: verified };
    const translated: TurnPart = {
      ...part,
      translatedText: text,
      sourceSegments: part.sourceSegments.map((said) => ({ ...said, ...segment })),
      translatedSegments: [
        {
          ...segment,
          id: `${backendTurnId}-target-text-input`,
          text,
          boldWhenHighlightedVerified: true,
        },
      ],
    };
    this.change((talk) => changePart(talk, backendTurnId, () => translated));
    const turn = findTurnByBackendId(this.#talk, backendTurnId);
    if (turn) this.#log(translated, turn, writeLog);
  }

  /** Logs a turn once, even if its bubble was discarded meanwhile. */
  #log(
    part: TurnPart,
    { speaker, from, into }: HandsFreeConversationTurn,
    writeLog: WriteLog,
  ): void {
    const { backendTurnId, sourceText, translatedText, translatedSegments, createdAt } = part;
    if (speaker === "unknown" || !translatedText || this.#logged.has(backendTurnId)) return;
    this.#logged.add(backendTurnId);
    const isVerified = translatedSegments.every(({ verified }) => verified);
    try {
      writeLog({
        correlationIds: [backendTurnId],
        origin: "liveTranslate",
        direction: speaker === "responder" ? "patientToHcp" : "hcpToPatient",
        translationMethod: isVerified ? "verified" : "machine",
        sourceText,
        targetText: translatedText,
        sourceLanguage: from.language,
        targetLanguage: into.language,
        createdAt,
        metadata: { liveTranslateMode: "handsFree" },
      });
    } catch {
      this.#logged.delete(backendTurnId);
    }
  }
}
