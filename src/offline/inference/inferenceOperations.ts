import type { LanguageEvidence } from "../contract/stageOutput";
import type { TranscriptionResult } from "../contract/pipelineExecutor";

/** A piece of what was heard. */
export interface AudioPacket {
  /** Base64 of 16 kHz mono 16-bit PCM. */
  pcm: string;
  offsetMs: number;
  durationMs: number;
  /** Whether somebody speaks in it; left out until that is known. */
  speech?: boolean;
}

interface Nothing {
  [field: string]: never;
}

/** What each operation of the native module takes. */
export interface OperationPayloads {
  /** Forgets the stream so far. */
  reset: Nothing;
  configure: { languages: string[] };
  process: AudioPacket;
  append: AudioPacket;
  pause: Nothing;
  resume: Nothing;
  detect: { text: string; languages: string[] };
  prepare: { source: string; target: string };
  translate: { text: string; source: string; target: string };
  synthesize: { text: string; language: string };
}

/** The only place where the module's answers are checked: whoever gets one can trust it. */
export const readAnswer = {
  reset: () => {},
  configure: () => {},
  prepare: () => {},
  process: (answer) => {
    const { speech } = recordOf(parse(answer));
    if (typeof speech !== "boolean") throw unusable();
    return { speech };
  },
  append: readResults,
  pause: readResults,
  resume: readResults,
  detect: readEvidence,
  translate: (answer) => textOf(parse(answer)),
  /** Base64 of 16-bit PCM. */
  synthesize: (answer) => listOf(parse(answer)).map(textOf),
} satisfies { [Name in keyof OperationPayloads]: (answer: string) => unknown };

export type OperationAnswer<Name extends keyof OperationPayloads> = ReturnType<
  (typeof readAnswer)[Name]
>;

function readResults(answer: string): TranscriptionResult[] {
  return listOf(parse(answer)).map((entry) => {
    const result = recordOf<TranscriptionResult>(entry);
    const { resultId, revision, text, language, final, offsetMs, durationMs } = result;
    const isUsable =
      [resultId, text, language].every((value) => typeof value === "string") &&
      Number.isSafeInteger(revision) &&
      revision! >= 1 &&
      typeof final === "boolean" &&
      Number.isFinite(offsetMs) &&
      Number.isFinite(durationMs);
    if (!isUsable) throw unusable();
    return result as TranscriptionResult;
  });
}

/** A score that isn't a number becomes one that nobody trusts. */
function readEvidence(answer: string): LanguageEvidence {
  const { language, score, alternatives } = recordOf<LanguageEvidence>(parse(answer));
  const scoreOf = (value: unknown) => (typeof value === "number" ? value : Number.NaN);
  return {
    language: textOf(language),
    score: scoreOf(score),
    ...(alternatives && {
      alternatives: listOf(alternatives).map((entry) => {
        const other = recordOf<{ language: string; score: number }>(entry);
        return { language: String(other.language), score: scoreOf(other.score) };
      }),
    }),
  };
}

const unusable = () => new TypeError("The model's answer can't be used");

const parse = (answer: string): unknown => JSON.parse(answer);

function recordOf<T = Record<string, unknown>>(value: unknown): Partial<T> {
  if (typeof value !== "object" || value === null || Array.isArray(value)) throw unusable();
  return value;
}

function listOf(value: unknown): unknown[] {
  if (!Array.isArray(value)) throw unusable();
  return value;
}

function textOf(value: unknown): string {
  if (typeof value !== "string") throw unusable();
  return value;
}
