import { kept } from "../machine/phone";

export type Permission = "Undetermined" | "Denied" | "Granted";

/** The phone's microphone, and what its user says to the system's question for it. */
export const microphone = kept("microphone", () => ({
  permission: "Undetermined" as Permission,
  answer: "Granted" as Permission,
  recorder: undefined as object | undefined,
}));
