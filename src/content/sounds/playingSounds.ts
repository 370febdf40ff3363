type Stop = () => void;

const playing = new Set<Stop>();

/** Enters a phrase's sound among those that are playing, or about to. Gives the way to take it out again. */
export function registerPhraseAudioPlayback(stop: Stop): () => void {
  playing.add(stop);
  return () => void playing.delete(stop);
}

/** For whoever starts to record or to play: nothing may sound beside it. */
export function stopAllPhraseAudioPlayback(): void {
  const stops = [...playing];
  playing.clear();
  for (const stop of stops) stop();
}
