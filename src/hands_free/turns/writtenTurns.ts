import { directionOf, resolveHandsFreeRoleFromLanguageCode } from "./languageSides";
import {
  createTurnId,
  type HandsFreeConversationTurn,
  type HandsFreeDraftTurn,
  type TalkSetting,
} from "./turns";

type Words = Pick<HandsFreeDraftTurn, "speaker" | "sourceText"> & Partial<HandsFreeDraftTurn>;

/** Makes a bubble without a translation, from a typed text or a broken-off sentence. */
export function writeTurn(words: Words, setting: TalkSetting): HandsFreeConversationTurn {
  const { sides, recognizerMode, clientSessionId, now } = setting;
  const { id = createTurnId(now), speaker, sourceText, languageCode } = words;
  const languageSide = resolveHandsFreeRoleFromLanguageCode(languageCode, sides);
  const direction = directionOf(languageSide === "unknown" ? speaker : languageSide, sides);
  const { createdAt = new Date(now).toISOString() } = words;
  return {
    id,
    speaker,
    speakerId: words.speakerId,
    speakerAssignmentScopeId: words.speakerAssignmentScopeId ?? clientSessionId,
    recognizerMode: words.recognizerMode ?? recognizerMode,
    languageCode: languageCode ?? direction.from.speechCultureCode,
    state: "failed",
    ...direction,
    parts: [
      {
        backendTurnId: id,
        sourceText,
        translatedText: "",
        sourceSegments: [{ id: `${id}-source-text-input`, text: sourceText, backendTurnId: id }],
        translatedSegments: [],
        createdAt,
      },
    ],
    acceptsConversationContinuation: false,
  };
}
