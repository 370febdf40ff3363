/** Cuts a changed text to the limit: the former text stays, and the inserted part loses its end. */
export function fitChange(before: string, after: string, longest: number): string {
  const excess = after.length - longest;
  if (excess <= 0) return after;
  const most = Math.min(before.length, longest);
  let start = 0;
  while (start < most && before[start] === after[start]) start += 1;
  let rest = 0;
  while (rest < most - start && before.at(-1 - rest) === after.at(-1 - rest)) rest += 1;
  const end = after.length - rest;
  return after.slice(0, end - excess) + after.slice(end);
}
