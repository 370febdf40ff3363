/** Whether the backend distinguishes speakers, or only languages. */
export const HandsFreeRecognizerMode = {
  ConversationTranscriber: "conversation_transcriber",
  TranslationRecognizer: "translation_recognizer",
} as const;
export type HandsFreeRecognizerMode =
  (typeof HandsFreeRecognizerMode)[keyof typeof HandsFreeRecognizerMode];
