/** How much of a text that was shown before stays as it is. A word that changed comes in whole. */
export function settledLength(before: string, now: string): number {
  let same = 0;
  while (same < before.length && before[same] === now[same]) same += 1;
  const isExtended = same === before.length && /^(\s|$)/.test(now.slice(same));
  return isExtended ? same : now.slice(0, same).replace(/\S+$/, "").length;
}
