/*
 * Checks what the output box and its text part show, and when a missing recording is reported.
 * Each case renders into a fresh store, then compares the visible text or looks at the dialog
 * queue.
 */
import { fireEvent, render, screen } from "@testing-library/react";
import type { ReactNode } from "react";
import { Provider } from "react-redux";
import { expect, it } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { dialogQueue } from "#/platform/dialog/dialogQueue";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { publishStore } from "#/state/storeHandle";
import { getLiveTranslateRoleColors } from "../look/roleColors";
import { BoxText } from "./BoxText";
import { LiveTranslateOutputBox } from "./LiveTranslateOutputBox";

const { Responder } = LiveTranslateRole;
const draw = (view: ReactNode) => {
  const { store } = createAppStore();
  // Code outside React, such as logSoundPlayed, reads the store through this handle, so it has to
  // be the same store the Provider gets.
  publishStore(store);
  return render(<Provider store={store}>{view}</Provider>).container.textContent;
};

it("shows the verified phrase instead of the machine translation", () => {
  const verifiedLabel = { id: 5, variants: [{ type: "Neutral", text: "Guten Tag" }] };
  const given = { text: "How", verifiedLabel } as object;
  draw(<LiveTranslateOutputBox role={Responder} hideActionBar isOutputScreen {...given} />);
  expect(screen.getByTestId(`live-translate-${Responder}`).textContent).toBe("Guten Tag");
});

it("reports a missing recording only after a press", () => {
  const variants = [{ type: "Neutral", text: "Guten Tag", soundChecksum: "" }];
  const given = { verifiedLabel: { id: 5, variants }, languageCode: "de-DE" } as object;
  draw(
    <LiveTranslateOutputBox role={Responder} hideActionBar {...given} autoPlayRequestKey="first" />,
  );
  // The request key has already triggered autoplay during the render, so an empty queue here
  // proves that the automatic attempt stays silent.
  expect(dialogQueue.current()).toBeNull();
  // getByRole throws on more than one match. Without title handlers and action bar, the play
  // button is the single button in the box.
  fireEvent.click(screen.getByRole("button"));
  expect(dialogQueue.current()).not.toBeNull();
});

it.each([
  ["puts pieces together", "How are you?", "How are you?"],
  ["says what to do while there is no text", "", "Say something"],
])("%s", (_, text, shown) => {
  // The pieces are passed in both cases. With an empty text the placeholder still wins over them.
  const pieces = [
    { id: "1", text: "How" },
    { id: "2", text: "are you?" },
  ];
  const drawn = draw(
    <BoxText
      text={text}
      segments={pieces}
      placeholder="Say something"
      colors={getLiveTranslateRoleColors(Responder)}
    />,
  );
  expect(drawn).toBe(shown);
});
