import type { IncomingMessage, Server } from "node:http";
import type { Express } from "express";
import type { Culture, TranslationVariant } from "../src/services/records";

// The interfaces between the parts of the local server. `server.ts` connects them.

/** Checks access tokens and permissions. */
export interface Access {
  /** The user's id for a valid access token. undefined if the token is missing, expired or ended. */
  userIdOf(accessToken: string | undefined): string | undefined;
  /** Whether this user may translate, speak and connect to the hubs, with this `Organization-Id`. */
  mayTranslate(userId: string, organizationId: string | undefined): boolean;
}

export interface DetectedLanguage {
  /** Only known for scripted texts and sample texts. */
  language?: Culture;
  score: number;
  /** By machine-translation codes. */
  alternatives?: { language: string; score: number }[];
  matchedLanguageCode?: string | null;
  delayMs?: number;
}

export interface Translations {
  /** Takes machine-translation codes. Answers scripted by tests come first. */
  translate(
    text: string,
    source: string,
    target: string,
  ): { translatedText: string; accuracyScore: number; delayMs?: number };
  detectTextLanguage(text: string): DetectedLanguage;
  /** The machine-translation code of a culture, "" when it has none. */
  translationCodeOf(culture: Culture): string;
  /** The verified phrase with this text in the source culture, if it exists in the target culture, too. */
  exactMatch(
    text: string,
    source: Culture,
    target: Culture,
  ):
    | {
        source: { id: number; variants: TranslationVariant[] };
        target: { id: number; variants: TranslationVariant[] };
      }
    | undefined;
}

export interface Utterance {
  text: string;
  languageCode?: Culture;
  speakerId?: string;
  translatedText?: string;
  /** The hands-free hub sends the following fields unchanged, or uses them for its playback. */
  detectedLanguageCode?: Culture;
  recognizerMode?: string;
  translationMethod?: "machine" | "verified";
  verifiedMatch?: { sourceLabelId: number; targetLabelId: number };
  /** "none": nothing is played, even if autoplay is on. */
  playback?: "client" | "base64" | "url" | "none";
  /** Reports a safe moment to play before it requests the playback. */
  safeToPlay?: boolean;
  /** In the lab, its partial texts are superseded before they are translated. */
  superseded?: boolean;
}

/** What hubs and speech recognition hear next, from one common script. */
export interface Utterances {
  /** The next utterance for a stream of these cultures, by default in the first; undefined when a test's script is used up. */
  next(cultures: Culture[]): (Utterance & { languageCode: Culture }) | undefined;
  /** Puts an utterance that wasn't heard to the end back into a test's script. */
  giveBack(utterance: Utterance): void;
  /** The text of a whole recording. Without a script it repeats the utterance that was heard last. */
  recorded(cultures: Culture[]): (Utterance & { languageCode: Culture }) | undefined;
  /** Sets a test's script. `null` restores the usual utterances. */
  script(utterances: Utterance[] | null): void;
}

export interface Speech {
  /**
   * The spoken text as a WAV file. A tone replaces the voice if the language has none, or if tests steer the server.
   */
  speak(text: string, culture: Culture): Promise<Buffer>;
  /** A tone of this length, with a pitch computed from the seed. */
  tone(seed: string, milliseconds: number, sampleRate?: number): Buffer;
  /** Keeps a sound for `/files/speech/{audioId}.wav`. */
  keep(audioId: string, wav: Buffer): void;
  kept(audioId: string): Buffer | undefined;
  /** Whether a WAV file of 16 kHz mono 16-bit sound is silent from end to end. */
  isSilent(wav: Buffer): boolean;
}

/** A test's rule for the next matching request. */
export interface NextRule {
  method?: string;
  path: string;
  times?: number;
  delayMs?: number;
  status?: number;
  headers?: Record<string, string>;
  body?: unknown;
  drop?: boolean;
  /** The request takes effect, but its answer never arrives. */
  loseAnswer?: boolean;
  /** Breaks the connection after so many bytes of the usual response. */
  cutAfter?: number;
}

export interface LogEntry {
  n: number;
  at: number;
  request?: {
    method: string;
    path: string;
    query: Record<string, string>;
    headers: Record<string, string>;
    body: unknown;
    status: number;
  };
  hub?: { name: string; connectionId: string; direction: "in" | "out"; message: unknown };
}

export interface RequestLog {
  add(entry: Omit<LogEntry, "n" | "at">): void;
}

/** The three hubs. All methods but `attach` and `reset` serve the `/_control/hubs/…` requests. */
export interface Hubs {
  /** Adds the `negotiate` endpoints; the WebSocket upgrades are taken from the server itself. */
  attach(app: Express, server: Server): void;
  send(hub: string, target: string, args: unknown[]): void;
  /**
   * Scripts the answer to the next call. With a result or an error the method isn't run; without both its own answer is
   * only delayed.
   */
  answerNext(
    hub: string,
    answer: { target: string; result?: unknown; error?: string; delayMs?: number },
  ): void;
  drop(hub: string): void;
  /** Sets how the hubs behave for new connections, by names from `hubs/ways.ts`. */
  behave(names: unknown): void;
  /** Closes all connections and resets everything. */
  reset(): void;
}

export interface HubDependencies {
  access: Access;
  translations: Translations;
  utterances: Utterances;
  speech: Speech;
  log: RequestLog;
  origin(request: IncomingMessage): string;
}

/** Simulates the identity providers. */
export interface IdentityProvider {
  attach(app: Express): void;
  /** The verified claims of an unexpired ID token of this provider, otherwise undefined. */
  verify(idToken: string): Promise<{ email: string; sub: string } | undefined>;
  reset(): void;
}
