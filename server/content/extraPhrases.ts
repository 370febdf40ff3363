/*
 * Builds numbered test questions by combining three word lists, and content groups that refer to
 * those questions by id. Both functions count from the same start id, so they must get the same
 * amount for the groups' label ids to match the phrases. An equal amount gives equal output on
 * each call.
 */
import type { ContentGroup } from "../../src/services/records";

// Generates a library of realistic size, to measure with. All sentences differ.

const complaints = [
  "pain",
  "swelling",
  "a rash",
  "numbness",
  "a burning feeling",
  "itching",
  "cramps",
  "bleeding",
  "a bruise",
  "stiffness",
  "a wound",
  "pressure",
  "tingling",
  "weakness",
  "a lump",
  "trembling",
  "an infection",
  "a blister",
  "a scar",
  "coldness",
];
const places = [
  "head",
  "neck",
  "left shoulder",
  "right shoulder",
  "left arm",
  "right arm",
  "left hand",
  "right hand",
  "chest",
  "back",
  "stomach",
  "left hip",
  "right hip",
  "left leg",
  "right leg",
  "left knee",
  "right knee",
  "left foot",
  "right foot",
  "face",
];
const times = [
  "now",
  "at night",
  "in the morning",
  "after eating",
  "when you walk",
  "when you cough",
  "since yesterday",
  "since last week",
  "every day",
  "when you lie down",
  "after exercise",
  "when it is cold",
  "when you breathe in",
  "for more than a month",
  "before eating",
];

/**
 * Phrase ids and area ids both start here. They may overlap because labelIds and childGroupIds
 * keep them apart.
 */
const first = 10_001;
const perGroup = 50;

export function extraPhrases(amount: number): { id: number; text: string }[] {
  return Array.from({ length: amount }, (_, n) => {
    // The lists give 20 * 20 * 15 = 6000 combinations. From n = 6000 on, round is 1 and the text
    // ends in " (2)", which keeps it unique.
    const round = Math.floor(n / (complaints.length * places.length * times.length));
    const complaint = complaints[n % complaints.length];
    // The complaint changes fastest, then the place, then the time: n = 25 gives "itching", "neck"
    // and "now".
    const place = places[Math.floor(n / complaints.length) % places.length];
    const time = times[Math.floor(n / complaints.length / places.length) % times.length];
    return {
      id: first + n,
      text: `Do you have ${complaint} in your ${place} ${time}?${round ? ` (${round + 1})` : ""}`,
    };
  });
}

/** Areas of fifty phrases, and one branch that holds them. */
export function extraGroups(amount: number): ContentGroup[] {
  // For 120 phrases this makes three areas, the last with 120 - 100 = 20 labels.
  const areas = Array.from({ length: Math.ceil(amount / perGroup) }, (_, n): ContentGroup => ({
    id: first + n,
    type: "Area",
    displayName: `Complaints ${n + 1}`,
    sections: [
      {
        childGroupIds: [],
        labelIds: Array.from(
          { length: Math.min(perGroup, amount - n * perGroup) },
          (_, i) => first + n * perGroup + i,
        ),
      },
    ],
  }));
  if (areas.length === 0) return [];
  const sections = [{ childGroupIds: areas.map((area) => area.id), labelIds: [] }];
  return [{ id: first - 1, type: "Branch", displayName: "All complaints", sections }, ...areas];
}
