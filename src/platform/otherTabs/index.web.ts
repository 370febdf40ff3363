import { Listeners } from "../Listeners";
import type { OtherTabs } from "./types";

const listeners = new Listeners<[message: unknown]>();
const channel =
  typeof BroadcastChannel === "undefined" ? undefined : new BroadcastChannel("lumaro.tabs");
channel?.addEventListener("message", ({ data }: MessageEvent<unknown>) => listeners.tell(data));

export const otherTabs = {
  tell: (message) => channel?.postMessage(message),
  subscribe: listeners.add,
} satisfies OtherTabs;
