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
  ["٠٨-١٢٣ ٤٥", "0812345"],
  ["112", "112"],
  ["ask at the desk", ""],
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
