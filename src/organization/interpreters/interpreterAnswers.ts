import { useWatched, Watched } from "#/platform/Watched";
import type { Id } from "#/services/records";

type Kind = "services" | "types";
type Answer = { organizationId: Id; isGood: boolean };

type Answers = { [Part in Kind]?: Answer };

const given = new Watched<Answers>({});

/** Saves the outcome of a fetch. */
export const noteInterpreterAnswer = (kind: Kind, answer: Answer) =>
  given.set({ ...given.get(), [kind]: answer });

/** Clears the outcomes, for the next user or another try. */
export const forgetInterpreterAnswers = () => given.set({});

/** An organization has no interpreters for certain only when both lists are "known". */
function getInterpreterKnowledge(
  answers: Answers,
  organizationId: Id | undefined,
): "asking" | "failed" | "known" {
  if (organizationId === undefined) return "known";
  const own = [answers.services, answers.types].map((answer) =>
    answer?.organizationId === organizationId ? answer : undefined,
  );
  if (own.some((answer) => !answer)) return "asking";
  return own.every((answer) => answer?.isGood) ? "known" : "failed";
}

export const useInterpreterKnowledge = (organizationId: Id | undefined) =>
  useWatched(given, (answers) => getInterpreterKnowledge(answers, organizationId));
