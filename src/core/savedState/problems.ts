export type ReportProblem = (problem: string, error?: unknown) => void;

/** Problems by which the user could lose something. */
export const userProblems = {
  unread: "Saved state is unavailable",
  unwritten: "What the user did could not be saved",
};

/** Reports each problem once, until all is well again. */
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
