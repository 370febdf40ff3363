/**
 * Whether the phrase has a recording. Its name becomes part of a path, so only a plain name counts; and all phrases
 * with `null` would share one file.
 */
export const hasSoundName = ({ soundChecksum }: { soundChecksum: unknown }): boolean =>
  typeof soundChecksum === "string" && /^(?!\.+$)[^/\\\0]+$/.test(soundChecksum);
