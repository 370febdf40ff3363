type Kind = "services" | "types";
type Answer = { organizationId: number; isGood: boolean };

let answers: { [Part in Kind]?: Answer } = {};
const listeners = new Set<() => void>();

function setAnswers(next: typeof answers) {
  answers = next;
  for (const listener of listeners) listener();
}

/** A fetch for this organization has ended, well or not. */
export const noteInterpreterAnswer = (kind: Kind, answer: Answer) =>
  setAnswers({ ...answers, [kind]: answer });

/** The next user, or another try, asks for itself. */
export const forgetInterpreterAnswers = () => setAnswers({});

/** "There are none" can only be said about an organization when both lists are "known". */
export function getInterpreterKnowledge(
  organizationId: number | undefined,
): "asking" | "failed" | "known" {
  if (organizationId === undefined) return "known";
  const own = [answers.services, answers.types].map((answer) =>
    answer?.organizationId === organizationId ? answer : undefined,
  );
  if (own.some((answer) => !answer)) return "asking";
  return own.every((answer) => answer?.isGood) ? "known" : "failed";
}

export function onInterpreterAnswer(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
