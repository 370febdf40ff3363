export type Scheduling = {
  /** Runs the task when the thread is idle, after half a second at the latest. Returns a function that cancels it. */
  whenIdle(task: () => void): () => void;
  /** Runs the task in the next display frame, or soon after in a hidden page, which draws none. */
  nextFrame(task: () => void): () => void;
  /** Runs the task after the current changes have been painted. */
  afterNextPaint(task: () => void): () => void;
};
