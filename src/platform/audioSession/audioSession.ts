import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";

type Task<T> = () => Promise<T> | T;

/** How one user of microphone and loudspeaker takes them and gives them up. */
export interface AudioSession {
  /** False already while any owner's clean-up runs: late chunks must find it so. */
  isCurrent(): boolean;
  /** Takes the audio, after its former owner has cleaned up, and runs the task. A failed task loses it again. */
  acquire(task?: Task<unknown>): Promise<void>;
  /** Runs the task if the audio is ours, and otherwise nothing. */
  run<T>(task: Task<T>): Promise<T | undefined>;
  /** Cleans up and leaves the audio to nobody, if it is ours and the predicate agrees. */
  release(predicate?: () => boolean): Promise<void>;
}

/**
 * One owner of the device's audio at a time. Tasks and clean-ups run one after another, so none of them
 * may wait for another operation of a session.
 */
export function createAudioOwnership(): (cleanUp: Task<unknown>) => AudioSession {
  const queue = createPromiseQueue();
  let owner: { cleanUp: Task<unknown> } | null = null;
  let isCleaningUp = false;

  /** Whatever comes of the clean-up, nobody owns the audio after it. */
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
              // The caller learns what went wrong first.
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

/** The audio of this device. */
export const createAudioSession = createAudioOwnership();
