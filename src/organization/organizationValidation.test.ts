import { expect, it } from "vitest";
import type { Clinic, Organization } from "#/services/records";
import { checkPlaces } from "./organizationValidation";

const team = (id: number, more: Partial<Organization> = {}) =>
  ({ id, type: "Team", isDeactivated: false, ...more }) as Organization;
const personal = (id: number, more: Partial<Organization> = {}) =>
  team(id, { type: "Personal", ...more });
const clinic = (id: number, organizationId: number, isDeactivated = false) =>
  ({ id, organizationId, isDeactivated }) as Clinic;

const north = team(1);
const closed = team(3, { isDeactivated: true });
const nowhere = { organization: null, clinic: null };

it.each<{ case: string; places: Partial<Parameters<typeof checkPlaces>[0]>; result: object }>([
  {
    case: "the only usable organization with its only clinic is chosen",
    places: { organizations: [closed, north], clinics: [clinic(21, 1), clinic(27, 3)] },
    result: { chosen: { organization: north, clinic: clinic(21, 1) }, validCount: 1 },
  },
  {
    case: "of several clinics none is chosen",
    places: { organizations: [north], clinics: [clinic(21, 1), clinic(22, 1, true)] },
    result: { chosen: { organization: north, clinic: null }, validCount: 1 },
  },
  {
    case: "two usable organizations leave the choice to the user",
    places: { organizations: [north, personal(2)], clinics: [clinic(21, 1)] },
    result: { validCount: 2 },
  },
  {
    case: "a team without a usable clinic can't be chosen",
    places: { organizations: [north, team(4)], clinics: [clinic(21, 1, true)] },
    result: { validCount: 0 },
  },
  {
    case: "the current places take over what is new about them",
    places: {
      organizations: [team(1, { name: "Renamed" }), personal(2)],
      clinics: [clinic(21, 1), clinic(22, 1)],
      current: north,
      currentClinic: clinic(22, 1, true),
    },
    result: {
      chosen: { organization: team(1, { name: "Renamed" }), clinic: clinic(22, 1) },
      validCount: 2,
    },
  },
  {
    case: "a current clinic that was deactivated is left",
    places: {
      organizations: [north],
      clinics: [clinic(21, 1), clinic(22, 1, true)],
      current: north,
      currentClinic: clinic(22, 1),
    },
    result: { chosen: { organization: north, clinic: null }, validCount: 1 },
  },
  {
    case: "a user whose organization was deactivated isn't moved to the last one left",
    places: {
      organizations: [closed, personal(2)],
      current: team(3),
      currentClinic: clinic(27, 3),
    },
    result: { chosen: nowhere, reasonKey: "accountDeactivatedError", validCount: 1 },
  },
  {
    case: "an organization that is gone is told as not found",
    places: { organizations: [personal(2)], current: north },
    result: { chosen: nowhere, reasonKey: "accountNotFoundError", validCount: 1 },
  },
])("$case", ({ places, result }) => {
  const nothing = { organizations: [], clinics: [], current: null, currentClinic: null };
  expect(checkPlaces({ ...nothing, ...places })).toEqual(result);
});
