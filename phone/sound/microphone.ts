import { kept } from "../machine/phone";
import { indexAt, now } from "./room";

export type Permission = "Undetermined" | "Denied" | "Granted";

/** As long as a phone takes to go over to another microphone. */
const CHANGE_MS = 150;

/** The phone's microphone, and what its user says to the system's question for it. */
export const microphone = kept("microphone", () => ({
  permission: "Undetermined" as Permission,
  answer: "Granted" as Permission,
  refusals: 0,
  recorder: undefined as object | undefined,
  /** Samples a second, before the package changes them. */
  rate: 48_000,
  /** Where in the room's time it hears again. */
  deafUntil: 0,
  /** A headset that gives nothing at all while nobody speaks. */
  isGated: false,
  /** An iPhone's wireless headset, which gets its own microphone ready for each recording. */
  isWireless: false,
}));

/** What is said meanwhile is heard by nobody. */
export function deafen(ms = CHANGE_MS): void {
  microphone.deafUntil = indexAt(now() + ms);
}

/** By then a wireless headset is ready, and an iPhone begins anew with its microphone. */
const WIRELESS_MS = 1000;

export function goOverToWireless(recorder: object): void {
  if (!microphone.isWireless) return;
  machine.setTimeout(() => {
    if (microphone.recorder === recorder) deafen(300);
  }, WIRELESS_MS);
}

/** A headset with a microphone of its own. */
export function plugInHeadset(rate: number): void {
  microphone.rate = rate;
  deafen();
}
