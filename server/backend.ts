import type { Hubs, IdentityProvider, RequestLog, Speech, Utterances } from "./contracts";
import type { NextRules } from "./control/nextRules";
import type { AnswerWays } from "./control/answerWays";
import type { Sessions } from "./sessions";
import type { State } from "./state";
import type { SampleTranslations } from "./translations";
import type { VerificationCodes } from "./verificationCodes";

export interface ServerOptions {
  /** 0 takes any free port. */
  port?: number;
  apiToken?: string;
  /** Turns on the `/_control` requests, by which tests steer the server. */
  control?: boolean;
  /** The number of generated phrases, to measure with a library of realistic size. */
  extraPhrases?: number;
  webRoot?: string;
  /** The file that keeps sessions over a restart. */
  sessionsFile?: string;
  /** Called with each code that a real server would mail. */
  onMail?: (email: string, code: string) => void;
}

/** What the endpoints work with. */
export interface Backend {
  options: Required<ServerOptions>;
  state: State;
  sessions: Sessions;
  codes: VerificationCodes;
  translations: SampleTranslations;
  speech: Speech;
  utterances: Utterances;
  identityProvider: IdentityProvider;
  log: RequestLog & { after(n: number): string; reset(): void };
  nextRules: NextRules;
  answerWays: AnswerWays;
  /** Set once the server runs. */
  hubs?: Hubs;
}
