export type ReportProblem = (problem: string, error?: unknown) => void;

/** Problems that the user is told of, since data could be lost. */
export const userProblems = {
  unread: "Saved state is unavailable",
  unwritten: "What the user did could not be saved",
};

/** Reports each problem once, until `isWell` is called. */
export function reportOnce(report: ReportProblem) {
  const told = new Set<string>();
  return {
    report(problem: string, error: unknown) {
      if (!told.has(problem)) report(problem, error);
      told.add(problem);
    },
    isWell: () => told.clear(),
  };
}
