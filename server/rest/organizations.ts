/*
 * Serves organizations, clinics and their services to the signed-in user, and lets managers see,
 * invite and remove users. Roles are not part of the organization and clinic records; they are
 * worked out for the user on each request. Ids are looked up before rights are checked, so an
 * unknown id is refused as such. Changes to users of a clinic go through `managedClinic`, which
 * finds the organization from the clinic and not from the request.
 */
import type { Clinic, ManagedUser, Organization } from "../../src/services/records";
import { addressOf, findUser, fullName, isAddress } from "../accounts";
import type { Backend } from "../backend";
import type { ClinicRecord, OrganizationRecord, ServiceRecord } from "../content/organizations";
import type { UserRecord } from "../content/users";
import { withOrigin } from "../http/origin";
import { found, Refusal } from "../http/refusal";
import { clinicRole, mayManageUsers, organizationRole } from "../rights";
import type { Call } from "./call";
import type { Endpoints } from "./endpoints";

export function organizationEndpoints(api: Endpoints, { state }: Backend): void {
  const organizationWith = (id: number) =>
    found(state.organizations.find((entry) => entry.id === id));
  const clinicWith = (id: number) => found(state.clinics.find((entry) => entry.id === id));

  api.user("GET /api/user/organizations", (call, me): Organization[] => {
    // Personal organizations are left out only if the query is exactly `false`; without the query
    // they are included.
    const shown = state.organizations
      .filter(
        (entry) =>
          entry.type !== "Personal" || call.query("includePersonalOrganizations") !== "false",
      )
      .flatMap((entry) => {
        // An empty array drops organizations in which the user has no role, so filtering and
        // adding the role are one step.
        const role = organizationRole(state, me, entry.id);
        return role ? [{ ...entry, role }] : [];
      });
    if (call.query("includeOrganizationPermissions") !== "false") return shown;
    // Leaves the permissions out of the copies, not out of the records in `state`.
    return shown.map(({ permissions: _permissions, ...rest }) => rest);
  });

  api.user("GET /api/User/clinics", (_call, me): Clinic[] =>
    state.clinics.flatMap((entry) => {
      const role = clinicRole(state, me, entry.id);
      return role ? [{ ...entry, role }] : [];
    }),
  );

  api.user("POST /api/organization/:organizationId/complete-organization", (call, me) => {
    const organization = organizationWith(call.id("organizationId"));
    // Being an `Admin` is not enough here.
    if (organizationRole(state, me, organization.id) !== "Owner") throw new Refusal(403);
    organization.name = call.text("name");
  });

  // Returns the id of the organization if the user has any role in it. Reading its services needs
  // no more than that.
  function memberOf(call: Call, me: UserRecord): number {
    const { id } = organizationWith(call.id("organizationId"));
    if (!organizationRole(state, me, id)) throw new Refusal(403);
    return id;
  }

  api.user(
    "GET /api/organization/:organizationId/interpreter-service",
    (call, me): ServiceRecord[] => {
      const organizationId = memberOf(call, me);
      // The optional addresses are replaced only if they are set, so a service without them does
      // not gain empty fields.
      return state.interpreterServices
        .filter((entry) => entry.organizationId === organizationId)
        .map((entry) => ({
          ...entry,
          ...(entry.websiteUri && { websiteUri: withOrigin(entry.websiteUri, call.origin) }),
          ...(entry.moreInfoUri && { moreInfoUri: withOrigin(entry.moreInfoUri, call.origin) }),
        }));
    },
  );

  api.user("GET /api/organization/:organizationId/custom-interpreter-service-type", (call, me) => {
    const organizationId = memberOf(call, me);
    return state.customServiceTypes.filter((entry) => entry.organizationId === organizationId);
  });

  // The clinic is given when a single clinic is concerned, and left out for the list of all users
  // of an organization.
  function checkManager(
    me: UserRecord,
    organization: OrganizationRecord,
    clinic?: ClinicRecord,
  ): void {
    if (!mayManageUsers(state, me, organization, clinic)) throw new Refusal(403);
  }

  /** The clinic, if this user may manage its users. */
  function managedClinic(me: UserRecord, clinicId: number): ClinicRecord {
    // The clinic's own organization is used, so a caller cannot pair a clinic with a different
    // organization.
    const clinic = clinicWith(clinicId);
    checkManager(me, organizationWith(clinic.organizationId), clinic);
    return clinic;
  }

  api.user("GET /api/organization/:organizationId/users", (call, me) => {
    const organization = organizationWith(call.id("organizationId"));
    checkManager(me, organization);
    // Users and invitations refer to clinics and not to the organization, so these ids link both
    // to it.
    const clinicIds = state.clinics
      .filter((clinic) => clinic.organizationId === organization.id)
      .map((clinic) => clinic.id);

    // Accounts that belong to a clinic itself are not listed as people.
    const members = state.users
      .filter((user) => !user.isClinicAccount)
      .flatMap((user): ManagedUser[] => {
        // A role in the organization or a connection to one of its clinics is enough to be listed.
        // Connections to clinics of other organizations are left out. The organization connection
        // is sent for `Owner` and `Admin`; someone who is `ConnectedThroughClinic` has clinic
        // connections only.
        const role = organizationRole(state, user, organization.id);
        const clinicConnections = user.clinics.filter((place) =>
          clinicIds.includes(place.clinicId),
        );
        if (!role && clinicConnections.length === 0) return [];
        return [
          {
            id: user.id,
            name: fullName(user),
            email: user.email ?? user.username,
            isInvite: false,
            ...((role === "Owner" || role === "Admin") && {
              organizationConnection: { organizationId: organization.id, role },
            }),
            clinicConnections,
          },
        ];
      });
    // Each invitation is an entry of its own, so an address invited to two clinics appears twice.
    // The role is fixed because `POST /api/invite` accepts no other. `invitationId` is what the
    // endpoints for deleting and resending expect.
    const invited = state.invitations
      .filter((entry) => clinicIds.includes(entry.clinicId))
      .map((entry): ManagedUser => ({
        name: entry.name,
        email: entry.email,
        isInvite: true,
        clinicConnections: [
          {
            clinicId: entry.clinicId,
            role: "AppUser",
            invitationId: entry.id,
            invitationStatus: entry.status,
          },
        ],
      }));
    return { users: [...members, ...invited] };
  });

  api.user("POST /api/invite", (call, me) => {
    const clinicId = call.optionalNumber("clinicId");
    // Brought into the same form as the stored addresses, which go through `addressOf` when they
    // are compared below.
    const email = addressOf(call.text("email", true));
    call.oneOf("clinicUserRole", ["AppUser"]);
    if (clinicId === undefined) throw new Refusal(400);
    if (!isAddress(email)) throw Refusal.because(400, "InvalidEmail");
    // Comes before the search for duplicates, so only someone who may manage the clinic learns
    // that an address is already in use there.
    managedClinic(me, clinicId);
    // For an address without a user this is `undefined`, which counts as no member.
    const isMember = findUser(state, email)?.clinics.some((place) => place.clinicId === clinicId);
    const isInvited = state.invitations.some(
      (entry) => entry.clinicId === clinicId && addressOf(entry.email) === email,
    );
    // The check is per clinic: the same address can still be invited to another one.
    if (isMember || isInvited) throw new Refusal(409);
    // The letter makes the id a string: if the counter was 41, the id is `i42`.
    state.invitations.push({ id: `i${++state.lastId}`, email, clinicId, status: "Pending" });
  });

  // Finds the invitation first, as its clinic decides who may manage it.
  function managedInvitation(call: Call, me: UserRecord) {
    const invitation = found(
      state.invitations.find((entry) => entry.id === call.path("invitationId")),
    );
    managedClinic(me, invitation.clinicId);
    return invitation;
  }

  api.user("DELETE /api/invite/:invitationId", (call, me) => {
    const invitation = managedInvitation(call, me);
    state.invitations = state.invitations.filter((entry) => entry !== invitation);
  });

  api.user("POST /api/invite/:invitationId/resend", (call, me) => {
    call.text("callbackUri");
    // The status goes back to `Pending` whatever it was. The callback address is only checked.
    managedInvitation(call, me).status = "Pending";
  });

  api.user("DELETE /api/clinic/:clinicId/user/:userId", (call, me) => {
    const clinic = managedClinic(me, call.id("clinicId"));
    const user = found(state.users.find((entry) => entry.id === call.path("userId")));
    // Read before the connection is removed. A user without a role in this clinic cannot be
    // removed from it.
    const role = found(clinicRole(state, user, clinic.id));
    // Managers cannot remove themselves, and admins of the clinic cannot be removed here. The
    // comparison needs `me` to be the same object as in `state.users`.
    if (user === me || role === "Admin") throw new Refusal(403);
    // Has to happen before `stays` is worked out, or the clinic being left would itself count as a
    // reason to stay. With clinics 1 and 2 in one organization, leaving 1 keeps the user there
    // because of 2, and leaving 2 as well ends it.
    user.clinics = user.clinics.filter((place) => place.clinicId !== clinic.id);
    // A user who was only connected through clinics leaves the organization with the last of them.
    const stays = user.clinics.some((place) =>
      state.clinics.some(
        (entry) => entry.id === place.clinicId && entry.organizationId === clinic.organizationId,
      ),
    );
    // Removes at most the `ConnectedThroughClinic` entry for this organization. Other
    // organizations and roles such as `Owner` stay, even without a clinic.
    user.organizations = user.organizations.filter(
      (place) =>
        stays ||
        place.organizationId !== clinic.organizationId ||
        place.role !== "ConnectedThroughClinic",
    );
  });
}
