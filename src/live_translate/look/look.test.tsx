/*
 * Tests the look of live translate at two points: which colours win when several problems meet,
 * and how the frame around a verified phrase turns between its front and its explanation. The
 * frame gets its texts from a store filled by the test.
 */
import { act, fireEvent, render, screen } from "@testing-library/react";
import { Provider } from "react-redux";
import { expect, it } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { atomColors } from "#/design/tokens/atomColors";
import { setAppTexts } from "#/texts/appTextsSection";
import { getLiveTranslateRoleColors } from "./roleColors";
import { VerifiedTranslationFrame } from "./VerifiedTranslationFrame";

it("shows grey for a language without machine translation, whatever else is wrong", () => {
  // Both flags are set. The grey shades win, but they have no pressed colours, so those still come
  // from the low-accuracy set.
  const colors = getLiveTranslateRoleColors("responder", true, true);
  expect(colors.backgroundColor).toBe(atomColors.N20Cultured);
  expect(colors.pressedButtonColors.color).toBe(atomColors.P100Claret);
});

it("flips over to explain a verified phrase, and back for the next result", async () => {
  const { store } = createAppStore();
  const appTexts = [
    { name: "accessibility_close", text: "Close" },
    { name: "liveTranslateVerifiedPhrase_text", text: "Verified" },
    {
      name: "liveTranslationVerifiedPhrase_showInfoButtonAccessibilityLabel",
      text: "Explain",
    },
  ];
  store.dispatch(setAppTexts({ culture: "en-US", appTexts }));
  const draw = (verified: boolean) => (
    <Provider store={store}>
      <VerifiedTranslationFrame verified={verified} flexDirection="column">
        {null}
      </VerifiedTranslationFrame>
    </Provider>
  );
  const { rerender } = render(draw(true));
  // `queryByRole` skips elements hidden from assistive technology, so a side that is turned away
  // counts as out of reach even while it is mounted.
  const isInReach = (name: string) => screen.queryByRole("button", { name }) !== null;
  expect([isInReach("Explain"), isInReach("Close")]).toEqual([true, false]);

  fireEvent.click(screen.getByRole("button", { name: "Explain" }));
  expect([isInReach("Explain"), isInReach("Close")]).toEqual([false, true]);

  // The frame was left on its explanation, and must show its front again once a verified result
  // follows.
  rerender(draw(false));
  expect(screen.queryByText("Verified")).toBeNull();
  rerender(draw(true));
  expect(isInReach("Explain")).toBe(true);
  await act(async () => {});
});
