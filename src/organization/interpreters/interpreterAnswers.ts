type Kind = "services" | "types";

const answeredFor: { [Part in Kind]?: number } = {};
const listeners = new Set<() => void>();

/** A fetch for this organization has ended, well or not. */
export function noteInterpreterAnswer(kind: Kind, organizationId: number): void {
  answeredFor[kind] = organizationId;
  for (const listener of listeners) listener();
}

/** Whether "there are none" can be said about an organization yet. */
export const hasInterpreterAnswers = (organizationId: number | undefined): boolean =>
  organizationId === undefined ||
  (answeredFor.services === organizationId && answeredFor.types === organizationId);

export function onInterpreterAnswer(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
