/** `decimals` is the number of digits after the decimal point. */
export function roundToDecimal(value: number, decimals: number): number {
  const factor = 10 ** decimals;
  return Math.round(value * factor) / factor;
}
