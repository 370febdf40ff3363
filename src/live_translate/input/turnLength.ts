/** The most characters that one turn of a conversation holds. */
export const LONGEST_TURN = 500;
