import type { Page } from "@playwright/test";

/** What the app has saved in this browser. Call it on a page of its origin. */
export function savedTexts(page: Page): Promise<Record<string, string>> {
  return page.evaluate(async () => {
    const done = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const database = await done(indexedDB.open("lumaro"));
    const texts = database.transaction("texts").objectStore("texts");
    const [keys, values] = [await done(texts.getAllKeys()), await done(texts.getAll())];
    database.close();
    return Object.fromEntries(keys.map((key, index) => [String(key), values[index] as string]));
  });
}
