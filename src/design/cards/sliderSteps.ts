export interface SliderProps {
  value: number;
  /** Called with every value on the way, not only with the last one. */
  onValueChange: (value: number) => void;
  minimumValue: number;
  maximumValue: number;
  step: number;
  accessibilityLabel?: string;
}

/** The nearest step, without the crumbs that adding up tenths leaves behind. */
export function nearestStep(
  value: number,
  { minimumValue, maximumValue, step }: SliderProps,
): number {
  const steps = Math.round((value - minimumValue) / step);
  const stepped = Number((minimumValue + steps * step).toFixed(6));
  return Math.min(maximumValue, Math.max(minimumValue, stepped));
}
