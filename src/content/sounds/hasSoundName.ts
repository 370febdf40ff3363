/**
 * Only a plain name may become part of a path; anything else stands for no recording. The backend's `null` is no
 * name either: all phrases that have it would share one file.
 */
export const hasSoundName = ({ soundChecksum }: { soundChecksum: unknown }): boolean =>
  typeof soundChecksum === "string" && /^(?!\.+$)[^/\\\0]+$/.test(soundChecksum);
