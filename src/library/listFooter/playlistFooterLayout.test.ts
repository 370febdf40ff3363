/*
 * Checks one exact layout for pills that fit, then one rule over many widths and screens: either a
 * pill is visibly cut or all of them fit.
 */
import { expect, it } from "vitest";
import { getPlaylistFooterLayout } from "./playlistFooterLayout";

const PADDING = 24;
const INSET = 20;

it("spreads pills that fit evenly", () => {
  expect(getPlaylistFooterLayout([100, 100], 360, INSET)).toEqual({
    gap: 8,
    paddingHorizontal: PADDING,
  });
});

it("always cuts a pill visibly where not all fit, whatever the texts and the screen", () => {
  const widths = [90, 115, 140, 165, 210, 260];
  for (const strip of [280, 320, 360, 390, 430, 700])
    for (const first of widths)
      for (const second of widths)
        for (const third of widths) {
          // Three varied pills and a fixed fourth: 6 strips times 6 * 6 * 6 widths make 1296
          // cases.
          const pills = [first, second, third, 150];
          const { gap, paddingHorizontal } = getPlaylistFooterLayout(pills, strip, INSET);
          let start = INSET;
          const hasCut = pills.some((width) => {
            // The given widths include the default padding, so both sides count: at a padding of
            // 20 a pill of 100 is 92 wide.
            const end = start + width + 2 * (paddingHorizontal - PADDING);
            const isCut = strip - start >= 16 && end - strip >= 16;
            start = end + gap;
            return isCut;
          });
          // Only matters if no pill was cut, as `some` stops at the first cut. `start` is then one
          // gap past the last pill.
          const allFit = start - gap <= strip;
          expect(hasCut || allFit, `${pills} in ${strip}`).toBe(true);
        }
});
