/*
 * Reloads the page, which drops everything held in memory.
 */
import type { Restart } from "./types";

export const restart = (() => location.reload()) satisfies Restart;
