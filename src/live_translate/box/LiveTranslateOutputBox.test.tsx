import { cleanup, render, screen } from "@testing-library/react";
import { Provider } from "react-redux";
import { afterEach, expect, it } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { LiveTranslateOutputBox } from "./LiveTranslateOutputBox";

afterEach(cleanup);

const piece = (id: string, text: string) => ({ id, text });
const phrase = { id: 5, variants: [{ type: "Neutral", text: "Guten Tag" }] };

it.each([
  [
    "puts pieces together",
    { textSegments: [piece("1", "How"), piece("2", "are you?")] },
    "How are you?",
  ],
  [
    "takes blank pieces for none",
    { text: "Hello", textSegments: [piece("1", " ")] },
    "Say something",
  ],
  ["prefers a phrase", { textSegments: [piece("1", "How")], verifiedLabel: phrase }, "Guten Tag"],
])("%s", (_, content, shown) => {
  const { store } = createAppStore();
  render(
    <Provider store={store}>
      <LiveTranslateOutputBox
        role={LiveTranslateRole.Responder}
        emptyStateText="Say something"
        hideActionBar
        isOutputScreen
        {...(content as object)}
      />
    </Provider>,
  );
  const box = screen.getByTestId(`live-translate-${LiveTranslateRole.Responder}`);
  expect(box.textContent).toBe(shown);
});
