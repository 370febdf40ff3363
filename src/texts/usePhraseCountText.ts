import { fillPlaceholders, useAppText } from "./appText";

/** "1 phrase", "12 phrases". */
export function usePhraseCountText(count: number): string {
  const one = useAppText("phrase_singular");
  const several = useAppText("phraseListCount");
  return count === 1 ? one : fillPlaceholders(several, { phrase_count: count });
}
