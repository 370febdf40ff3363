/*
 * Checks when the search bar offers its buttons, when it reports a blur and where the focus goes.
 * `draw` renders `Search`, which holds the text as an owner would, inside a store, and returns the
 * input.
 */
import { configureStore } from "@reduxjs/toolkit";
import { fireEvent, render, screen } from "@testing-library/react";
import { useState } from "react";
import { Provider } from "react-redux";
import { expect, test, vi } from "vitest";
import { rootReducer } from "#/core/sections";
import { SearchBar, type SearchBarProps } from "./SearchBar";

function Search(props: Partial<SearchBarProps>) {
  const [text, setText] = useState("");
  return (
    <SearchBar
      placeholder="Search"
      searchString={text}
      onInputChanged={setText}
      onSearchClear={() => setText("")}
      showCancel
      onSearchCancel={() => {}}
      {...props}
    />
  );
}

function draw(props: Partial<SearchBarProps> = {}) {
  render(
    <Provider store={configureStore({ reducer: rootReducer })}>
      <Search {...props} />
    </Provider>,
  );
  // `hidden` also finds the field where it is kept from screen readers, as in the last test.
  return screen.getByRole<HTMLInputElement>("searchbox", { hidden: true });
}

/**
 * Tells the states apart by number: none at rest, cancel alone after focusing, cancel and clear
 * with text.
 */
const buttons = () => screen.queryAllByRole("button").length;

test("a search stays engaged while it holds text, and reports leaving only when it is empty", () => {
  const onBlur = vi.fn();
  const field = draw({ onBlur });
  expect(buttons()).toBe(0);
  fireEvent.focus(field);
  expect(buttons()).toBe(1);

  fireEvent.change(field, { target: { value: "Zahn" } });
  fireEvent.blur(field);
  expect(onBlur).not.toHaveBeenCalled();
  expect(buttons()).toBe(2);

  // No focus event precedes this, so the emptied text alone has to end the search.
  fireEvent.change(field, { target: { value: "" } });
  expect(buttons()).toBe(0);
  fireEvent.focus(field);
  fireEvent.blur(field);
  expect(onBlur).toHaveBeenCalledTimes(1);
});

test("clearing brings the focus back into the field", () => {
  const field = draw({ showCancel: false });
  fireEvent.change(field, { target: { value: "Zahn" } });
  fireEvent.click(screen.getByRole("button"));
  expect(field.value).toBe("");
  expect(document.activeElement).toBe(field);
});

test("a picture of a search field never takes the focus", () => {
  // `autoFocus` is set to show that `interactable` outranks it.
  const field = draw({ interactable: false, autoFocus: true });
  expect(document.activeElement).not.toBe(field);
  expect(field.readOnly).toBe(true);
});
