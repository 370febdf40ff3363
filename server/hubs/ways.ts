import { Refusal } from "../http/refusal";

/** How other backends' hubs behave. These do so only if a test asks for it. */
const ways = [
  // Any hub
  /** `negotiate` redirects to another host and port, with a token that is only valid there. */
  "leadsElsewhere",
  /** Uses long polling instead of a WebSocket. */
  "hasNoWebSocket",
  /** Closes the connection after a message of more than 32 KB. */
  "takesSmallMessages",
  /** Sends pings only just before the client would close the connection. */
  "isQuiet",
  /** Closes each connection after 10 s, and allows the client to reconnect. */
  "closesInTime",
  /** The same, without allowing the client to reconnect. */
  "closesForGood",
  /** Answers calls a second late, though they take effect at once. */
  "answersLate",

  // What is heard
  /** Ends a sentence with its last word, whether the speaker pauses or not. */
  "endsInMidSpeech",
  "hasNoPartialTexts",
  /** In speech input, an empty final text follows each text. */
  "hasEmptyTexts",
  /** Sends a speaker's last final text after 2.5 s, or with the next words. */
  "hasLateTexts",
  /** Sends a speaker's last final text only with the next words. */
  "losesLastText",

  // Hands-free
  /** Reports `listening` only with the next words. */
  "listensWithNextWords",
  /** Reports `listening` 2 s late, even in the middle of the next sentence. */
  "listensLate",
  /** Reports `finalizing` a second after the sentence, so in the middle of a quick answer. */
  "finalizesLate",
  /** Requests a playback 2.5 s late, so that a quick answer is finished before it. */
  "playsLate",
  /** Sends a rough version of each turn first, then the right one with the same id. */
  "correctsTurns",
  /** Refuses all playbacks. */
  "refusesToPlay",
  /** Doesn't identify the speaker of one or two words: the id is missing or "Unknown". */
  "identifiesSpeakersLate",
  /** Restarts the numbers of turns, sounds and events in each session. */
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

/**
 * For the journeys: combinations of ways for each hub. `refusesToPlay` isn't among them, since nothing would be heard.
 */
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
        "identifiesSpeakersLate",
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
