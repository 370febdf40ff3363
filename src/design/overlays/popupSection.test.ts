import { createElement } from "react";
import { describe, expect, it, vi } from "vitest";
import { signOut } from "#/state/signOut";
import { closePopup, openPopup, popupGone, popupReducer, type PopupState } from "./popupSection";

const view = (name: string) => createElement("p", { key: name });
const after = (...actions: Parameters<typeof popupReducer>[1][]): PopupState =>
  actions.reduce<PopupState>(popupReducer, popupReducer(undefined, { type: "start" }));

describe("the popup section", () => {
  it("pads the box unless told otherwise, and keeps nothing of the popup before", () => {
    const first = openPopup({ content: view("a"), title: "A", closeButton: true, padding: false });
    expect(after(first).padding).toBe(false);
    const second = after(first, closePopup(), popupGone(), openPopup({ content: view("b") }));
    expect(second).toMatchObject({ padding: true, content: view("b") });
    expect([second.title, second.closeButton]).toEqual([undefined, undefined]);
  });

  it("keeps title and buttons while it fades, but not its content and onClose", () => {
    const state = after(
      openPopup({ content: view("a"), title: "A", acceptButton: true, onClose: vi.fn() }),
      closePopup(),
    );
    expect(state).toMatchObject({ title: "A", acceptButton: true, isClosing: true });
    expect([state.content, state.onClose]).toEqual([undefined, undefined]);
  });

  it("shows popups one after the other, also those asked for during a fade", () => {
    const [a, b, c] = ["a", "b", "c"].map((name) => openPopup({ content: view(name) }));
    const whileFading = after(a!, b!, closePopup(), c!);
    expect(whileFading.content).toBeUndefined();
    const shown = [popupGone(), closePopup(), popupGone(), closePopup(), popupGone()].reduce<
      (PopupState | undefined)[]
    >((states, action) => [...states, popupReducer(states.at(-1), action)], [whileFading]);
    expect(shown.map((state) => state?.content?.key)).toEqual([
      undefined,
      "b",
      undefined,
      "c",
      undefined,
      undefined,
    ]);
  });

  it("ignores a late close when nothing is open", () => {
    const next = after(openPopup({ content: view("a") }), closePopup(), closePopup(), popupGone());
    expect(next.isClosing).toBe(false);
    expect(popupReducer(next, openPopup({ content: view("b") })).content).toEqual(view("b"));
  });

  it("leaves nothing of a user who has signed out", () => {
    const state = after(
      openPopup({ content: view("a"), title: "Remove Ann?" }),
      openPopup({ content: view("b") }),
      signOut(),
      popupGone(),
    );
    expect(state).toMatchObject({ isClosing: false, waiting: [] });
    expect([state.content, state.title]).toEqual([undefined, undefined]);
  });
});
