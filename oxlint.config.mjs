import { defineConfig } from "oxlint";

/**
 * From the ground to the roof: nothing imports from a floor above its own, and what shares a floor may use
 * each other. Part of a room can stand lower than the rest of it, for other rooms to use, or
 * higher, where it puts rooms together.
 */
const floors = [
  ["platform"],
  ["services/records"],
  ["state"],
  ["routes"],
  ["services"],
  ["texts"],
  ["design"],
  ["offline/catalogue", "offline/texts"],
  ["account", "organization"],
  ["session_log"],
  [
    "live_translate/look",
    "live_translate/cycles",
    "live_translate/microphone",
    "live_translate/speech",
    "live_translate/translation",
    "live_translate/reply",
  ],
  ["library/playlistPhrases"],
  ["content", "languages"],
  ["discovery/searchEngine", "discovery/highlights/visibleHighlights"],
  ["library"],
  ["discovery"],
  ["live_translate"],
  ["hands_free"],
  ["live_translate/tab"],
  ["offline", "lab"],
  ["settings"],
  ["navigation"],
  ["core"],
];

/** The first floor with rooms. What a room keeps in the store, all rooms may read. */
const firstRooms = floors.findIndex((floor) => floor.includes("account"));
const storeSections = ["!#/*/**/*Section", "!#/*/**/*Sections"];

const importsOf = (place) => [`#/${place}`, `#/${place}/**`];

function keepBelow(place, level) {
  const higher = floors.slice(level + 1).flat();
  const lowerParts = floors
    .slice(0, level + 1)
    .flat()
    .filter((part) => higher.some((room) => part.startsWith(`${room}/`)));
  return {
    files: [`src/${place}.{ts,tsx}`, `src/${place}/**`],
    rules: {
      "no-restricted-imports": [
        "error",
        {
          patterns: [
            {
              group: [
                ...higher.flatMap(importsOf),
                ...lowerParts.flatMap(importsOf).map((pattern) => `!${pattern}`),
                ...(level >= firstRooms ? storeSections : []),
              ],
              allowTypeImports: true,
              message:
                "A lower floor never imports a higher one. Move the shared piece down, give its folder a lower floor in oxlint.config.mjs, or import the type alone.",
            },
          ],
        },
      ],
    },
  };
}

export default defineConfig({
  plugins: ["typescript", "react", "import", "oxc", "unicorn", "promise"],
  categories: { correctness: "error" },
  env: { browser: true, node: true, es2024: true },
  rules: {
    "import/no-cycle": ["error", { ignoreTypes: false }],
    "react/rules-of-hooks": "error",
    "react/exhaustive-deps": "warn",
    "typescript/no-explicit-any": "error",
    "typescript/ban-ts-comment": "error",
    "no-console": "off",
    "react/react-in-jsx-scope": "off",
  },
  ignorePatterns: ["dist", "node_modules", "android", "ios", "test-results", ".cache"],
  overrides: [
    ...floors
      .flatMap((floor, level) => floor.map((place) => ({ place, level })))
      // Of two that fit a file the later one counts: parts of rooms come after the rooms.
      .toSorted((a, b) => a.place.split("/").length - b.place.split("/").length)
      .map(({ place, level }) => keepBelow(place, level)),
    {
      files: ["**/*.test.ts", "**/*.test.tsx"],
      rules: { "no-restricted-imports": "off" },
    },
    {
      files: ["e2e/**"],
      rules: { "react/rules-of-hooks": "off", "react-hooks/rules-of-hooks": "off" },
    },
  ],
});
