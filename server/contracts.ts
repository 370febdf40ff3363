import type { IncomingMessage, Server } from "node:http";
import type { Express } from "express";
import type { Culture, TranslationVariant } from "../src/services/records";

// What the parts of the local server ask of each other. `main.ts` puts them together.

/** Who may do what. Built on the user records and the sessions. */
export interface Access {
  /** The id of the user whose valid access token this is; a missing, expired or ended one gives undefined. */
  userIdOf(accessToken: string | undefined): string | undefined;
  /** May this user translate, speak and connect to the hubs, with this `Organization-Id`? */
  mayTranslate(userId: string, organizationId: string | undefined): boolean;
}

export interface DetectedLanguage {
  /** Of a scripted text or a known sample text; any other text could be in any language. */
  language?: Culture;
  score: number;
  /** By machine-translation codes. */
  alternatives?: { language: string; score: number }[];
  matchedLanguageCode?: string | null;
  delayMs?: number;
}

export interface Translations {
  /** By machine-translation codes; scripted answers of the tests win. */
  translate(
    text: string,
    source: string,
    target: string,
  ): { translatedText: string; accuracyScore: number; delayMs?: number };
  detectTextLanguage(text: string): DetectedLanguage;
  /** The machine-translation code of a culture, "" when it has none. */
  translationCodeOf(culture: Culture): string;
  /** The verified phrase that a text is in the source culture, if the target culture has it too. */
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
  /** The rest is sent by the hands-free hub as it stands, or steers its playback. */
  detectedLanguageCode?: Culture;
  recognizerMode?: string;
  translationMethod?: "machine" | "verified";
  verifiedMatch?: { sourceLabelId: number; targetLabelId: number };
  /** "none": nothing is played, though autoplay is on. */
  playback?: "client" | "base64" | "url" | "none";
  /** Tells that the moment is quiet enough before it asks for the playback. */
  safeToPlay?: boolean;
  /** In the lab, its partial texts are given up for newer ones before they are translated. */
  superseded?: boolean;
}

/** What hubs and speech recognition hear next. One script for all of them. */
export interface Utterances {
  /** The next utterance for a stream of these cultures, by default in the first; undefined when a test's script is used up. */
  next(cultures: Culture[]): (Utterance & { languageCode: Culture }) | undefined;
  /** A test's script goes on with it: whoever said it wasn't heard to the end. */
  giveBack(utterance: Utterance): void;
  /** What a whole recording says. The usual texts a hub may have heard already, and they don't change. */
  recorded(cultures: Culture[]): (Utterance & { languageCode: Culture }) | undefined;
  /** `null` brings the usual ones back. */
  script(utterances: Utterance[] | null): void;
}

export interface Speech {
  /** A WAV file that speaks the text: a real voice, or a tone where there is none or while tests steer the server. */
  speak(text: string, culture: Culture): Promise<Buffer>;
  /** A tone of this length whose pitch is taken from the seed. */
  tone(seed: string, milliseconds: number, sampleRate?: number): Buffer;
  /** Keeps a sound for `/files/speech/{audioId}.wav`. */
  keep(audioId: string, wav: Buffer): void;
  kept(audioId: string): Buffer | undefined;
  /** Is a WAV file of 16 kHz mono 16-bit sound silent from end to end? */
  isSilent(wav: Buffer): boolean;
}

/** A rule of a test for the next matching request. */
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
  /** The usual answer, cut once so many bytes of its body have arrived. */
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

/** The three hubs. `/_control/hubs/…` is answered through all but the first and the last. */
export interface Hubs {
  /** Adds the `negotiate` endpoints; the WebSocket upgrades are taken from the server itself. */
  attach(app: Express, server: Server): void;
  send(hub: string, target: string, args: unknown[]): void;
  /** With a result or an error the method isn't run; without both it is only answered later. */
  answerNext(
    hub: string,
    answer: { target: string; result?: unknown; error?: string; delayMs?: number },
  ): void;
  drop(hub: string): void;
  /** From the next connection on, in the ways of `hubs/ways.ts` with these names. */
  behave(names: unknown): void;
  /** Closes all sockets and forgets everything. */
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

/** Stands in for the identity providers. */
export interface IdentityProvider {
  attach(app: Express): void;
  /** The verified claims of an unexpired ID token of this provider; undefined when it isn't one. */
  verify(idToken: string): Promise<{ email: string; sub: string } | undefined>;
  reset(): void;
}
