/** Nobody waits for it any longer: people beside a patient go on. */
export class LateWork extends Error {}
