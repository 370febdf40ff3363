export type Scheduling = {
  /** Runs the task once the thread has a moment, half a second later at the most. Gives the way to cancel it. */
  whenIdle(task: () => void): () => void;
  /** Runs the task in the next display frame; in a hidden page, where none are drawn, soon after. */
  nextFrame(task: () => void): () => void;
  /** Runs the task when what is drawn now can be seen. */
  afterNextPaint(task: () => void): () => void;
};
