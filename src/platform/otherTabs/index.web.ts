import type { OtherTabs } from "./types";

const listeners = new Set<(message: unknown) => void>();
const channel =
  typeof BroadcastChannel === "undefined" ? undefined : new BroadcastChannel("lumaro.tabs");
channel?.addEventListener("message", ({ data }: MessageEvent<unknown>) => {
  for (const listener of listeners) listener(data);
});

export const otherTabs = {
  tell: (message) => channel?.postMessage(message),
  subscribe: (listener) => {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
} satisfies OtherTabs;
