/** There is no audio output device. Firefox then neither plays nor records; other browsers do both. */
export class NoSoundOutputError extends Error {}
