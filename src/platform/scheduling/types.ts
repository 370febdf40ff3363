export type Scheduling = {
  /** Runs the task when no interaction is under way and the thread has a moment. Gives the way to cancel it. */
  afterInteractions(task: () => void): () => void;
  /** Holds back `afterInteractions` until the given function is called, 3 s at most: for transitions and gestures. */
  beginInteraction(): () => void;
  /** Runs the task in the next display frame; in a hidden page, where none are drawn, soon after. */
  nextFrame(task: () => void): () => void;
  /** Runs the task when what is drawn now can be seen. */
  afterNextPaint(task: () => void): () => void;
};
