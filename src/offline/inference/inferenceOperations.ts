import type { LanguageEvidence } from "../contract/stageOutput";
import type { TranscriptionResult } from "../contract/pipelineExecutor";

/** A piece of recorded audio. */
export interface AudioPacket {
  /** Base64 of 16 kHz mono 16-bit PCM. */
  pcm: string;
  offsetMs: number;
  durationMs: number;
  /** Whether it contains speech. Undefined until that is known. */
  speech?: boolean;
}

interface Nothing {
  [field: string]: never;
}

/** The parameters of the native module's operations. */
export interface OperationPayloads {
  /** Forgets all audio so far. */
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

/** Parses and checks the native module's answers. Callers need no further checks. */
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

/** An invalid score becomes NaN, which counts as uncertain. */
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
