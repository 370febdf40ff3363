/** Nothing is there to play sounds with. Firefox minds and neither speaks nor listens; other browsers do both. */
export class NoSoundOutputError extends Error {}
