/** A translation or its speech took too long. The conversation goes on without it. */
export class LateWork extends Error {}
