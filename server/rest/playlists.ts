/*
 * Serves the playlists of users and of clinics, which share one array in the backend's state and
 * are told apart by userId and clinicId. Each route finds its record through a lookup that also
 * checks the caller's rights, and the routes common to both kinds take that lookup as a parameter.
 * Handlers change the stored records directly and answer with copies stripped of the owner fields.
 * The order of the array is the order in which lists are returned.
 */
import type { Playlist } from "../../src/services/records";
import type { Backend } from "../backend";
import type { PlaylistRecord } from "../content/playlists";
import type { UserRecord } from "../content/users";
import { withOrigin } from "../http/origin";
import { found, Refusal } from "../http/refusal";
import { clinicRole, mayEditClinic } from "../rights";
import type { Call } from "./call";
import type { Endpoints } from "./endpoints";

/**
 * Compared with >=, so a user with 49 lists can make one more and a user with 50 gets 409.
 * Clinics' lists are not counted.
 */
const limitPerUser = 50;

/** The listed items first, then the others in their old order. */
export function inOrder<Item extends { id: number }>(items: Item[], ids: number[]): Item[] {
  // The Set drops repeated ids, and the empty array makes flatMap skip unknown ones. Items 41, 42,
  // 50 with ids [50, 7, 50] come out as 50, 41, 42.
  const named = [...new Set(ids)].flatMap((id) => items.find((item) => item.id === id) ?? []);
  return [...named, ...items.filter((item) => !named.includes(item))];
}

export function playlistEndpoints(api: Endpoints, { state }: Backend): void {
  // Takes the owner fields out of the answer and completes the image address with the origin of
  // this call. The stored record keeps its address as it was.
  function shown(
    { userId: _user, clinicId: _clinic, deviceId: _device, ...playlist }: PlaylistRecord,
    call: Call,
  ): Playlist {
    return {
      ...playlist,
      ...(playlist.imageUrl && { imageUrl: withOrigin(playlist.imageUrl, call.origin) }),
    };
  }

  function content(call: Call): Pick<Playlist, "name" | "labels"> {
    const name = call.text("name", true);
    // Spreading counts code points, so an emoji stored as two UTF-16 units counts as one
    // character.
    if (name.length === 0 || [...name].length > 50) throw new Refusal(400);
    return { name, labels: call.numbers("labels") };
  }

  function create(
    call: Call,
    owner: Pick<PlaylistRecord, "userId" | "clinicId" | "deviceId">,
  ): PlaylistRecord {
    const originalContentGroupId = call.optionalNumber("originalContentGroupId");
    // The id is taken last, after content() has had its chance to throw, so a refused request uses
    // up no id and stores nothing. The counter is shared with library items.
    const playlist = {
      ...content(call),
      ...(originalContentGroupId !== undefined && { originalContentGroupId }),
      ...owner,
      id: ++state.lastId,
    };
    state.playlists.push(playlist);
    return playlist;
  }

  // Library items of all users that point to the playlist go with it, so none is left referring to
  // a deleted list. Both arrays are replaced, so don't keep a reference to the old ones.
  function remove(playlist: PlaylistRecord): void {
    state.playlists = state.playlists.filter((entry) => entry !== playlist);
    state.libraryItems = state.libraryItems.filter((entry) => entry.playlistId !== playlist.id);
  }

  /** The endpoints that change playlists, both for users' own and for clinics'. */
  function changes(path: string, playlistOf: (call: Call, me: UserRecord) => PlaylistRecord): void {
    // The lookup throws before remove() runs if the caller may not change the playlist; the routes
    // below rely on it in the same way.
    api.user(`DELETE /${path}`, (call, me) => remove(playlistOf(call, me)));

    api.user(`POST /${path}/labels`, (call, me) => {
      const playlist = playlistOf(call, me);
      // The filter drops labels the playlist has, the Set those repeated within the request.
      playlist.labels = [
        ...playlist.labels,
        ...new Set(call.numbers("labelIds").filter((id) => !playlist.labels.includes(id))),
      ];
      return shown(playlist, call);
    });

    api.user(`DELETE /${path}/labels`, (call, me) => {
      const playlist = playlistOf(call, me);
      const removed = call.numbers("labelIds");
      playlist.labels = playlist.labels.filter((id) => !removed.includes(id));
    });

    api.user(`POST /${path}/icon/:iconId`, (call, me) => {
      const playlist = playlistOf(call, me);
      const iconId = call.id("iconId");
      // found() throws for an unknown icon before the assignment, so the old image stays.
      playlist.imageUrl = found(state.icons.find((icon) => icon.id === iconId)).url;
    });
  }

  const replaceContent =
    (playlistOf: (call: Call, me: UserRecord) => PlaylistRecord) => (call: Call, me: UserRecord) =>
      shown(Object.assign(playlistOf(call, me), content(call)), call);

  // ---- Users' own playlists
  /** A playlist of an unknown device is hidden until it is transferred. */
  const isWithin = (playlist: PlaylistRecord, deviceKey: string) =>
    !playlist.deviceId || playlist.deviceId === deviceKey || state.devices.has(playlist.deviceId);

  api.user("GET /api/Playlist", (call, me) => {
    const own = state.playlists.filter(
      (entry) => entry.userId === me.id && isWithin(entry, call.deviceKey),
    );
    // A read that writes: lists without a device are bound to the first device that asks for them.
    // These are the stored objects, so the change lasts.
    for (const playlist of own) playlist.deviceId ||= call.deviceKey;
    return own.map((playlist) => shown(playlist, call));
  });

  api.user("POST /api/Playlist", (call, me) => {
    // Called only for its checks, so a bad name gets 400 even when the limit is reached; create()
    // reads the content again.
    content(call);
    if (state.playlists.filter((entry) => entry.userId === me.id).length >= limitPerUser)
      throw new Refusal(409);
    const playlist = create(call, { userId: me.id, deviceId: call.deviceKey });
    state.libraryItems.push({ id: ++state.lastId, playlistId: playlist.id, userId: me.id });
    return shown(playlist, call);
  });

  // Matching id and owner together gives 404 for another user's list, the same as for an id that
  // doesn't exist.
  const ownPlaylist = (call: Call, me: UserRecord) => {
    const id = call.id("id");
    return found(state.playlists.find((entry) => entry.id === id && entry.userId === me.id));
  };
  api.user("PUT /api/Playlist/:id", replaceContent(ownPlaylist));
  changes("api/Playlist/:id", ownPlaylist);

  // ---- Clinics' playlists
  const clinicOf = (call: Call) => {
    const id = call.id("clinicId");
    return found(state.clinics.find((entry) => entry.id === id));
  };
  // An unknown clinic is answered with 404 before the right to edit is looked at, which gives 403.
  const editedClinic = (call: Call, me: UserRecord) => {
    const clinic = clinicOf(call);
    if (!mayEditClinic(state, me, clinic)) throw new Refusal(403);
    return clinic.id;
  };

  api.user("GET /api/Playlist/clinic/:clinicId", (call, me) => {
    const clinic = clinicOf(call);
    // Reading takes just some role in the clinic, while changes go through mayEditClinic.
    if (!clinicRole(state, me, clinic.id)) throw new Refusal(403);
    return state.playlists
      .filter((entry) => entry.clinicId === clinic.id)
      .map((playlist) => shown(playlist, call));
  });

  api.user("POST /api/clinic/:clinicId/playlist", (call, me) =>
    shown(create(call, { clinicId: editedClinic(call, me) }), call),
  );

  api.user("POST /api/clinic/:clinicId/playlist/order", (call, me) => {
    const clinicId = editedClinic(call, me);
    const ordered = inOrder(
      state.playlists.filter((entry) => entry.clinicId === clinicId),
      call.numbers("playlistIds"),
    );
    // The clinic's lists move to the end of the shared array. That doesn't disturb others, since
    // the readers here filter by owner and the remaining lists keep their relative order.
    state.playlists = [
      ...state.playlists.filter((entry) => entry.clinicId !== clinicId),
      ...ordered,
    ];
  });

  const clinicPlaylist = (call: Call, me: UserRecord) => {
    const clinicId = editedClinic(call, me);
    const id = call.id("id");
    // The clinic is compared too, so the right to edit one clinic doesn't reach another clinic's
    // list by its id.
    return found(state.playlists.find((entry) => entry.id === id && entry.clinicId === clinicId));
  };
  api.user("PUT /api/clinic/:clinicId/playlist/:id/content", replaceContent(clinicPlaylist));
  changes("api/clinic/:clinicId/playlist/:id", clinicPlaylist);
}
