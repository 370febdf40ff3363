/** How the backend listens: telling speakers apart, or by language alone. */
export const HandsFreeRecognizerMode = {
  ConversationTranscriber: "conversation_transcriber",
  TranslationRecognizer: "translation_recognizer",
} as const;
export type HandsFreeRecognizerMode =
  (typeof HandsFreeRecognizerMode)[keyof typeof HandsFreeRecognizerMode];
