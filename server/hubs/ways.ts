import { Refusal } from "../http/refusal";

/** What other servers' hubs may do, and these do only when a test asks for it. */
const ways = [
  // Any hub
  /** `negotiate` leads to another host and port, with a token that holds only there. */
  "leadsElsewhere",
  /** The line is made of single requests, without a WebSocket. */
  "hasNoWebSocket",
  /** Takes 32 KB a message, and closes after a larger one. */
  "takesSmallMessages",
  /** Gives its signs of life only just before the client package gives it up. */
  "isQuiet",
  /** Closes each connection after 10 s, and lets the client come back by itself. */
  "closesInTime",
  /** The same without a word about coming back. */
  "closesForGood",
  /** Answers calls a second late, though they take effect at once. */
  "answersLate",

  // What is heard
  /** Ends a sentence with its last word, whether the speaker pauses or not. */
  "endsInMidSpeech",
  "hasNoPartialTexts",
  /** In speech input, an empty final text follows each text. */
  "hasEmptyTexts",
  /** Somebody's last final text takes 2.5 s; the next words bring it sooner. */
  "hasLateTexts",
  /** Somebody's last final text comes only with the next words. */
  "losesLastText",

  // Hands-free
  /** Says `listening` only when the next words come. */
  "listensWithNextWords",
  /** Says `listening` 2 s late, also in the middle of the next sentence. */
  "listensLate",
  /** Says `finalizing` a second after the sentence, so in the middle of a quick answer. */
  "finalizesLate",
  /** Asks for a playback 2.5 s later, so that a quick answer is finished before it. */
  "playsLate",
  /** Sends each turn roughly at first, and again with the same id once it is right. */
  "correctsTurns",
  /** Lets nothing be played. */
  "refusesToPlay",
  /** Knows nobody by one or two words: the speaker is missing or "Unknown". */
  "knowsNobodySoon",
  /** Numbers turns, sounds and events anew in each session. */
  "countsAnew",
  /** Sends `recognitionGeneration`. */
  "countsGenerations",

  // Linguistics
  /** Sends translations and detected languages only in `complete`. */
  "hasResultsAtTheEnd",
  /** Sends `null` for what has no value. */
  "sendsNulls",
] as const;

export type HubWay = (typeof ways)[number];
export type HubWays = ReadonlySet<HubWay>;

export function hubWays(names: unknown): HubWays {
  if (!Array.isArray(names) || !names.every((name) => ways.includes(name as HubWay)))
    throw new Refusal(400);
  return new Set(names as HubWay[]);
}

/** For the journeys: ways that go together, for each hub. With `refusesToPlay` nothing is heard, so it isn't among them. */
export const waysTogether: Record<"live-transcription" | "hands-free" | "linguistics", HubWay[][]> =
  {
    "live-transcription": [
      ["leadsElsewhere", "takesSmallMessages", "isQuiet", "hasEmptyTexts", "hasLateTexts"],
      ["endsInMidSpeech", "hasNoPartialTexts"],
      ["hasNoWebSocket", "losesLastText"],
    ],
    "hands-free": [
      [
        "leadsElsewhere",
        "takesSmallMessages",
        "isQuiet",
        "listensWithNextWords",
        "finalizesLate",
        "knowsNobodySoon",
        "countsAnew",
        "countsGenerations",
      ],
      ["listensLate", "playsLate", "correctsTurns", "endsInMidSpeech"],
      ["hasNoWebSocket"],
      ["closesInTime"],
      ["closesForGood"],
    ],
    linguistics: [
      ["leadsElsewhere", "takesSmallMessages", "isQuiet", "hasLateTexts", "sendsNulls"],
      ["answersLate", "hasResultsAtTheEnd"],
      ["hasNoWebSocket"],
    ],
  };
