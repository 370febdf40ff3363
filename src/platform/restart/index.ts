import type { Restart } from "./types";

/** Not needed on phones, where no second tab can change what is stored. */
export const restart = (() => {}) satisfies Restart;
