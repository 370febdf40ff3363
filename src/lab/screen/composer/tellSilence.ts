import type { OrchestratorState } from "../../orchestratorContract";

/** The countdown in figures and in words. Before anybody has spoken it is full. */
export function tellSilence(silence: OrchestratorState["turnSilence"], timeoutMs: number) {
  const max = Math.max(0, silence?.timeoutMs ?? timeoutMs);
  const now = Math.min(max, Math.max(0, silence?.remainingMs ?? max));
  const value = { min: 0, max, now };
  const seconds = (Math.ceil(now / 100) / 10).toFixed(1);
  if (silence && now === 0) return { value, label: "Turn complete" };
  return {
    value,
    label: `Turn silence ${seconds} s`,
    accessibilityLabel: silence
      ? `Turn silence, ${seconds} seconds remaining`
      : `Turn silence, waiting for speech, ${seconds} seconds`,
  };
}
