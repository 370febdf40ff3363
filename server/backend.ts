/*
 * Bundles the server's state, sessions and services into one object, so that an endpoint needs a
 * single argument to reach them all.
 */
import type { Hubs, IdentityProvider, RequestLog, Speech, Utterances } from "./contracts";
import type { NextRules } from "./control/nextRules";
import type { AnswerWays } from "./control/answerWays";
import type { ServerOptions } from "./ServerOptions";
import type { Sessions } from "./sessions";
import type { State } from "./state";
import type { SampleTranslations } from "./translations";
import type { VerificationCodes } from "./verificationCodes";

/** What the endpoints work with. */
export interface Backend {
  /**
   * `Required` means that defaults are already filled in, so readers need no fallback.
   */
  options: Required<ServerOptions>;
  state: State;
  sessions: Sessions;
  codes: VerificationCodes;
  translations: SampleTranslations;
  speech: Speech;
  utterances: Utterances;
  identityProvider: IdentityProvider;
  /**
   * Adds reading from a given number on and clearing to the plain log.
   */
  log: RequestLog & { after(n: number): string; reset(): void };
  nextRules: NextRules;
  answerWays: AnswerWays;
  /** Set once the server runs. */
  hubs?: Hubs;
}
