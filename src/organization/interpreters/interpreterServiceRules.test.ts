import { expect, it } from "vitest";
import type { CustomInterpreterServiceType, InterpreterService } from "#/services/records";
import { getServicesOfKind, hasServicesToShow } from "./interpreterServiceRules";
import { getDialledNumber } from "./openNumberInPhoneApp";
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
  ["08-123 45 67", "081234567"],
  ["+46 (0)8 123 45", "+46812345"],
  ["Call 0800 / 11", "080011"],
  ["*31#0812", "0812"],
  ["08-123 45 67 ext. 12", "081234567"],
  ["08-123 45 67 24 h", "081234567"],
  ["Day 08-123 45 67 / 08-765 43 21", "081234567"],
  ["08-123 45 67/08-765 43 21", "081234567"],
  ["030/123456", "030123456"],
  ["+49 30/123456", "+4930123456"],
  // However wide its gaps are, a number is one, and two are never joined.
  ["08-123  45 67", "081234567"],
  ["08-123\t45 67", "081234567"],
  ["08\u2212123\u202f45  67", "081234567"],
  ["+ 46 8 123 45 67", "+4681234567"],
  ["\u202a+46 8 123 45\u202c", "+46812345"],
  ["08-123 45 67  08-765 43 21", "081234567"],
  ["08-123 45 67\n08-765 43 21", "081234567"],
  ["08-123 45 67  112", "081234567"],
  ["112 / 114 14", "112"],
  ["112  08-123 45 67", "112"],
  ["116  117", "116117"],
  ["08-123 45 67 (8-16)", "081234567"],
  ["08-123 45 67 (24 hours)", "081234567"],
  ["07:00-16:00 08-123 45 67", "081234567"],
  ["Floor 3, 08-123 45 67", "081234567"],
  ["٠٨-١٢٣ ٤٥", "0812345"],
  ["112", "112"],
  ["ask at the desk", ""],
  ["Mon-Fri 8-17: 08-123 45 67", "081234567"],
  ["Mon-Fri 8-17 08-123 45 67", "081234567"],
  ["8.00-16.30: 08-123 45 67", "081234567"],
  ["08-12 08 56 78", "0812085678"],
  ["08-16 08-123 45 67 08-17", ""],
  ["Room 204, 08-123 45 67", "081234567"],
  ["Room 204", ""],
  ["From 2027-01-15: 202 555 0101", "2025550101"],
  ["Reg. 556677-8899, 08-123 45 67", "081234567"],
  ["(202) 555-0101", "2025550101"],
  ["08-123 45 67,,1234#", "081234567,,1234#"],
  ["08-123 45 67, 1234#", "081234567,1234#"],
  ["08-123 45 67, room 12", "081234567"],
])("dials %s as %s", (typed, dialled) => {
  expect(getDialledNumber(typed)).toBe(dialled);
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
