import { expect, it } from "vitest";
import type { CustomInterpreterServiceType, InterpreterService } from "#/services/records";
import { getServicesOfKind, hasServicesToShow } from "./interpreterServiceRules";
import { getPhoneAddress } from "./openNumberInPhoneApp";
import { getPageAddress } from "./pageAddress";

const service = (type: InterpreterService["type"], customTypeId?: string | null) =>
  ({ id: `${type} ${customTypeId}`, type, customTypeId }) as InterpreterService;
const signLanguage = { id: "t1" } as CustomInterpreterServiceType;

it.each([
  { services: [], isShown: false },
  { services: [service("Planned", null)], isShown: true },
  { services: [service("Custom", "t1")], isShown: true },
  { services: [service("Custom", "t9")], isShown: false },
  { services: [service("Custom")], isShown: false },
])("has something to show: $isShown for $services", ({ services, isShown }) => {
  expect(hasServicesToShow(services, [signLanguage])).toBe(isShown);
});

it("lists the services of one kind", () => {
  const planned = service("Planned", "");
  const signed = service("Custom", "t1");
  const services = [signed, planned, service("Custom", "t2")];
  expect(getServicesOfKind(services, "Planned")).toEqual([planned]);
  expect(getServicesOfKind(services, "Custom", "t1")).toEqual([signed]);
});

it.each([
  ["android", "08-123 45 67", "tel:08-123 45 67"],
  ["ios", "08-123 45 67", "telprompt:08-1234567"],
  ["web", "*31#+46 (0)8 123", "tel:+46 (0)8 123"],
  ["android", "##002#08 123", "tel:08 123"],
] as const)("on %s opens %s as %s", (system, written, address) => {
  expect(getPhoneAddress(written, system)).toBe(address);
});

it.each([
  [" https://interpreters.example/a ", "https://interpreters.example/a"],
  ["www.interpreters.example", "https://www.interpreters.example"],
  ["interpreters.example:8080/a", "https://interpreters.example:8080/a"],
  ["javascript:alert(1)", undefined],
  ["tel:112", undefined],
  ["", undefined],
])("opens %s as %s", (typed, address) => {
  expect(getPageAddress(typed)).toBe(address);
});
