/** The most characters that one turn of a conversation holds. */
export const LONGEST_TURN = 500;

/** The most characters that a dictation holds. */
export const LONGEST_DICTATION = 3000;
