import { kept } from "../machine/phone";
import { indexAt, now } from "./room";

export type Permission = "Undetermined" | "Denied" | "Granted";

/** How long a phone takes to switch to another microphone. */
const CHANGE_MS = 150;

/** The phone's microphone, and the user's answer to the permission question. */
export const microphone = kept("microphone", () => ({
  permission: "Undetermined" as Permission,
  answer: "Granted" as Permission,
  refusals: 0,
  recorder: undefined as object | undefined,
  /** Samples per second, before the package converts them. */
  rate: 48_000,
  /** The position in the room's sound from which the microphone hears again. */
  deafUntil: 0,
  /** A headset that delivers no signal at all while no one speaks. */
  isGated: false,
  /** A wireless headset on iOS, whose microphone starts anew for each recording. */
  isWireless: false,
}));

/** The microphone misses all sound during this time. */
export function deafen(ms = CHANGE_MS): void {
  microphone.deafUntil = indexAt(now() + ms);
}

/** After this time a wireless headset is ready, and iOS switches to its microphone. */
const WIRELESS_MS = 1000;

export function goOverToWireless(recorder: object): void {
  if (!microphone.isWireless) return;
  machine.setTimeout(() => {
    if (microphone.recorder === recorder) deafen(300);
  }, WIRELESS_MS);
}

/** Connects a headset with its own microphone. */
export function plugInHeadset(rate: number): void {
  microphone.rate = rate;
  deafen();
}
