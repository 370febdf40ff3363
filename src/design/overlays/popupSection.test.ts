import { createElement } from "react";
import { describe, expect, it, vi } from "vitest";
import { signOut } from "#/state/signOut";
import { closePopup, openPopup, popupReducer, type PopupState } from "./popupSection";

const view = (name: string) => createElement("p", { key: name });
const after = (...actions: Parameters<typeof popupReducer>[1][]): PopupState =>
  actions.reduce<PopupState>(popupReducer, popupReducer(undefined, { type: "start" }));

describe("the popup section", () => {
  it("pads the box unless told otherwise, and keeps nothing of the popup before", () => {
    const first = openPopup({ content: view("a"), title: "A", closeButton: true, padding: false });
    expect(after(first).padding).toBe(false);
    const second = after(first, openPopup({ content: view("b") }));
    expect(second).toMatchObject({ padding: true, content: view("b") });
    expect([second.title, second.closeButton]).toEqual([undefined, undefined]);
  });

  const open = openPopup({ content: view("a"), title: "A", acceptButton: true, onClose: vi.fn() });

  it("keeps title and buttons while it fades", () => {
    const state = after(open, closePopup());
    expect(state).toMatchObject({ title: "A", acceptButton: true });
    expect([state.content, state.onClose]).toEqual([undefined, undefined]);
  });

  it("keeps nothing at a sign-out", () => {
    expect(after(open, signOut())).toEqual({ padding: true });
  });
});
