import { expect, it } from "vitest";
import type { Clinic, Organization } from "#/services/records";
import { isProfileComplete, shouldCollectProfileOrganization } from "./profileRules";

const own = { type: "Personal" } as Organization;
const team = { type: "Team" } as Organization;
const clinic = { id: 21 } as Clinic;

it.each([
  ["a user without an organization", false, [own], [], true],
  ["a member of a team", false, [own, team], [], false],
  ["a member of a clinic", false, [own], [clinic], false],
  ["a clinic's shared account", true, [], [], false],
])("asks %s where they work: %j", (_, isClinicAccount, organizations, clinics, isAsked) =>
  expect(shouldCollectProfileOrganization({ isClinicAccount }, organizations, clinics)).toBe(
    isAsked,
  ),
);

it.each([
  [{ firstname: " P ", lastname: "O" }, false, true],
  [{ firstname: "P", lastname: "  " }, false, false],
  [{ firstname: "P", lastname: "O", organization: " " }, true, false],
  [{ firstname: "P", lastname: "O", organization: "Harbour practice" }, true, true],
])("finds what a profile lacks: %j", (user, needsOrganization, isComplete) =>
  expect(isProfileComplete(user, needsOrganization)).toBe(isComplete),
);
