/** Undefined if the speaker wasn't recognised. */
export function speakerOf(speakerId: string | undefined): string | undefined {
  const name = speakerId?.trim();
  return name && name.toLowerCase() !== "unknown" ? name : undefined;
}
