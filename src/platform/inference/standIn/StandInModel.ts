/** What a loaded model answers, by operation. */
// oxlint-disable-next-line typescript/no-explicit-any -- each operation has a payload of its own
export type StandInModel = Record<string, (payload: any) => unknown>;
