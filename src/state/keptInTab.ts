import { tabMemory } from "#/platform/tabMemory";
import { getStore } from "./storeHandle";

const getOwner = () => getStore().getState().account.userInfo?.id;

/** Keeps something over a reload of this tab, for the user who is signed in now. */
export function keepInTab(key: string, value: unknown): void {
  tabMemory.write(`lumaro.${key}`, JSON.stringify({ owner: getOwner(), value }));
}

export function recallFromTab<T>(key: string): T | undefined {
  const text = tabMemory.read(`lumaro.${key}`);
  if (!text) return undefined;
  const { owner, value } = JSON.parse(text) as { owner?: string; value?: T };
  return owner === getOwner() ? value : undefined;
}
