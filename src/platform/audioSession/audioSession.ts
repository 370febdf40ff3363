import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";

type Task<T> = () => Promise<T> | T;

/** One feature's access to the microphone and the loudspeaker. */
export interface AudioSession {
  /** Whether this session owns the audio. False during a clean-up already, so that late chunks are dropped. */
  isCurrent(): boolean;
  /** Takes the audio once the former owner has cleaned up, then runs the task. A failed task releases it again. */
  acquire(task?: Task<unknown>): Promise<void>;
  /** Runs the task if this session owns the audio. */
  run<T>(task: Task<T>): Promise<T | undefined>;
  /** Cleans up and releases the audio, if this session owns it and the predicate agrees. */
  release(predicate?: () => boolean): Promise<void>;
}

/**
 * One session owns the device's audio at a time. Tasks and clean-ups run in a queue, so one that waits for another
 * session operation would never end.
 */
export function createAudioOwnership(): (cleanUp: Task<unknown>) => AudioSession {
  const queue = createPromiseQueue();
  let owner: { cleanUp: Task<unknown> } | null = null;
  let isCleaningUp = false;

  /** Releases the audio even if the clean-up fails. */
  async function dismissOwner(): Promise<void> {
    if (!owner) return;
    isCleaningUp = true;
    try {
      await owner.cleanUp();
    } finally {
      owner = null;
      isCleaningUp = false;
    }
  }

  return (cleanUp) => {
    const self = { cleanUp };
    return {
      isCurrent: () => owner === self && !isCleaningUp,
      acquire: (task) =>
        queue.add(async () => {
          if (owner !== self) {
            await dismissOwner();
            owner = self;
          }
          try {
            await task?.();
          } catch (error) {
            await dismissOwner().catch(() => {
              // The caller gets the task's own error.
            });
            throw error;
          }
        }),
      run: (task) => queue.add(() => (owner === self ? task() : undefined)),
      release: (predicate = () => true) =>
        queue.add(async () => {
          if (owner === self && predicate()) await dismissOwner();
        }),
    };
  };
}

/** Shared by the whole app. */
export const createAudioSession = createAudioOwnership();
