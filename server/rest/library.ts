/*
 * Keeps the content groups that signed-in users have saved. The items of all users share one list,
 * and its order is the order in which a user sees them. Each handler therefore starts from
 * `ownedBy`.
 */
import type { YourLibraryItem } from "../../src/services/records";
import type { Backend } from "../backend";
import type { LibraryRecord } from "../content/playlists";
import { found, Refusal } from "../http/refusal";
import type { Endpoints } from "./endpoints";
import { inOrder } from "./playlists";

/**
 * Takes the owner's id out of the copy that is sent; the record keeps it.
 */
const shown = ({ userId: _userId, ...item }: LibraryRecord): YourLibraryItem => item;

export function libraryEndpoints(api: Endpoints, { state }: Backend): void {
  const ownedBy = (userId: string) => state.libraryItems.filter((item) => item.userId === userId);

  api.user("GET /api/user/library", (_call, me) => ownedBy(me.id).map(shown));

  api.user("POST /api/user/library", (call, me) => {
    const contentGroupId = call.optionalNumber("contentGroupId");
    if (contentGroupId === undefined) throw new Refusal(400);
    const present = ownedBy(me.id).find((item) => item.contentGroupId === contentGroupId);
    // Saving a group twice returns the first item with its old id.
    if (present) return shown(present);
    // The counter is also used for invitations, so a user's ids can have gaps.
    const item = { id: ++state.lastId, contentGroupId, userId: me.id };
    state.libraryItems.push(item);
    return shown(item);
  });

  api.user("PUT /api/user/library/reorder", (call, me) => {
    const ordered = inOrder(ownedBy(me.id), call.numbers("userLibraryItemIds"));
    // Other users' items move to the front but keep their order among themselves.
    state.libraryItems = [
      ...state.libraryItems.filter((item) => item.userId !== me.id),
      ...ordered,
    ];
  });

  api.user("DELETE /api/user/library/:itemId", (call, me) => {
    const id = call.id("itemId");
    // The search covers only the user's own items, so another user's id counts as unknown.
    const item = found(ownedBy(me.id).find((entry) => entry.id === id));
    state.libraryItems = state.libraryItems.filter((entry) => entry !== item);
  });
}
