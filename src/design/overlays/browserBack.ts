/** Phones have a back key, or a gesture, of their own, and no history. */
export function beginHistory(): void {}
