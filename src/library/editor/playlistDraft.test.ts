import { expect, it } from "vitest";
import type { PhraseTranslation } from "#/services/records";
import { beginDraft, getContentToSave, joinDraft, removeFromDraft } from "./playlistDraft";

const phrases = Object.fromEntries(
  [1, 2, 3, 4].map((id) => [id, { id } as PhraseTranslation]),
) as Record<number, PhraseTranslation>;
/** 90 and 91 don't exist in the user's language. */
const ward = { name: "Ward", labels: [1, 90, 2, 91, 3, 1] };
const opened = beginDraft(ward, phrases);

it.each([
  ["nothing", opened, undefined, [1, 90, 2, 91, 3]],
  ["an order", { ...opened, labels: [3, 1, 2] }, undefined, [3, 90, 1, 91, 2]],
  ["a removal", removeFromDraft(opened, 1), undefined, [2, 90, 3, 91]],
  ["all removals", { ...opened, labels: [], removedIds: [1, 2, 3] }, undefined, [90, 91]],
  ["another device's phrase", opened, [1, 90, 2, 91, 3, 4], [1, 90, 2, 91, 3, 4]],
  ["another device's removal", { ...opened, labels: [3, 2, 1] }, [1, 90, 3], [3, 90, 1]],
  ["another device's order", opened, [3, 2, 1, 90, 91], [3, 2, 1, 90, 91]],
  [
    "a name only, over another device's order",
    { ...opened, name: "Day" },
    [3, 2, 1, 90, 91],
    [3, 2, 1, 90, 91],
  ],
  [
    "one move on top of another device's order",
    { ...opened, labels: [2, 1, 3] },
    [3, 1, 90, 91, 2, 4],
    [3, 2, 90, 91, 1, 4],
  ],
  ["a phrase removed here and there", removeFromDraft(opened, 2), [1, 90, 91, 3], [1, 90, 91, 3]],
])("saves %s and keeps what the editor can't show", (_what, draft, labelsNow, saved) => {
  const now = labelsNow && { name: "Ward", labels: labelsNow };
  expect(getContentToSave(draft, now).labels).toEqual(saved);
});

it("keeps a name given elsewhere unless it was changed here too", () => {
  const now = { name: "Night", labels: ward.labels };
  expect(getContentToSave(opened, now).name).toBe("Night");
  expect(getContentToSave({ ...opened, name: "Day" }, now).name).toBe("Day");
});

it("puts a draft that was left lying on the playlist as it is now", () => {
  const left = { ...removeFromDraft(opened, 2), name: "Day" };
  const now = { name: "Night", labels: [3, 90, 2, 1, 4] };
  const draft = joinDraft(left, now, phrases);
  expect(draft).toMatchObject({ base: now, name: "Day", labels: [3, 1, 4], removedIds: [2] });
  expect(getContentToSave(draft, now).labels).toEqual([3, 90, 1, 4]);
});
