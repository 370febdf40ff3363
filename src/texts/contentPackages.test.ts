import { describe, expect, it } from "vitest";
import type { ContentGroup, PublicPackage } from "#/services/records";
import { deriveCountryCode } from "./countryCode";
import {
  collectPackageMembershipById,
  filterKnownPackageKeys,
  parseSelectedPackageKeysValue,
  resolveEffectivePackageKeys,
  serializeEnabledPackageKeys,
  sortPackageKeys,
} from "./contentPackages";
import { projectContentGroups } from "./contentProjection";

const publicPackage = (
  name: string,
  sortOrder?: number,
  isDefaultSelected = false,
): PublicPackage => ({
  name,
  sortOrder,
  isDefaultSelected,
});

describe("package keys", () => {
  it.each([
    ["", []],
    ['["md-paid","kids",5]', ["md", "kids"]],
    [" md-free ,, kids,md", ["md", "kids"]],
    ['"kids"', ['"kids"']],
  ])("reads the stored selection %j", (value, keys) => {
    expect(parseSelectedPackageKeysValue(value)).toEqual(keys);
  });

  it("are sorted like the packages, unknown ones last, and may have an old name", () => {
    const packages = [
      publicPackage("a", 2),
      publicPackage("b", 1),
      publicPackage("c", 1),
      publicPackage("d"),
      publicPackage("md-free", 0),
    ];
    expect(sortPackageKeys(["d", "c", "a", "md", "b"], packages)).toEqual([
      "md",
      "b",
      "c",
      "a",
      "d",
    ]);
    expect(filterKnownPackageKeys(["md-paid", "x"], packages)).toEqual(["md"]);
    expect(filterKnownPackageKeys(["x"])).toEqual(["x"]);
    expect(serializeEnabledPackageKeys(["kids", "md-free", "adult"])).toBe("adult,kids,md");
  });

  it("come from the organization, else from the user, else from the defaults", () => {
    const publicPackages = [publicPackage("md", 2, true), publicPackage("kids", 1)];
    const resolve = (
      organizationSelectedPackageKeys: string[] | null,
      selectedPackageKeys: string[] | null,
    ) =>
      resolveEffectivePackageKeys({
        publicPackages,
        selectedPackageKeys,
        organizationSelectedPackageKeys,
      });
    expect(resolve([], ["md"])).toEqual([]);
    expect(resolve(null, ["md", "kids", "gone"])).toEqual(["kids", "md"]);
    expect(resolve(null, null)).toEqual(["md"]);
  });
});

it("keeps only visible content groups", () => {
  const group = (
    id: number,
    labelIds: number[],
    childGroupIds: number[] = [],
    more: Partial<ContentGroup> = {},
  ): ContentGroup => ({
    id,
    type: "Area",
    displayName: `group ${id}`,
    sections: [{ childGroupIds, labelIds }],
    ...more,
  });
  const contentGroups = [
    group(1, [101, 105], [2, 3]),
    group(2, [105]),
    group(3, [], [4]),
    group(4, [101], [], { packages: ["kids"] }),
    group(5, [101], [], { displayName: "" }),
    group(6, [], [7]),
    group(7, [], [6]),
    group(8, [101], [], { packages: ["md-free"] }),
  ];
  const project = (effectivePackageKeys: string[]) =>
    projectContentGroups({
      contentGroups,
      contentGroupPackageMembershipById: collectPackageMembershipById(contentGroups),
      effectivePackageKeys,
      visibleLabelIds: [101],
    });
  const { filteredContentGroups, normalizedContentGroups } = project(["md"]);
  expect(filteredContentGroups.map(({ id }) => id)).toEqual([1, 6, 7, 8]);
  expect(normalizedContentGroups[1]?.sections).toEqual([{ childGroupIds: [], labelIds: [101] }]);
  expect(project([]).filteredContentGroups).toEqual([]);
});

it.each([
  [[{ countryCode: " se " }], undefined, "SE"],
  [[{ languageTag: "zh-Hant-TW" }], undefined, "TW"],
  [[{ languageTag: "es-419" }, { countryCode: "MX" }], undefined, undefined],
  [[{ languageTag: "sr-Latn" }], "en_us", "US"],
])("finds the country of %j", (locales, fallback, country) => {
  expect(deriveCountryCode(locales, fallback)).toBe(country);
});
