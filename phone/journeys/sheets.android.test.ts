import { expect, test } from "@jest/globals";
import { press, waitFor } from "../app";
import { signIn } from "../signIn";

type Library = typeof import("@testing-library/react-native/pure");

test("a screen reader stays inside the open sheet", async () => {
  await signIn();
  await press("Library");
  const { screen } = require("@testing-library/react-native/pure") as Library;
  const isBehind = () => {
    let one = screen.getAllByText("Phrases", { includeHiddenElements: true }).at(-1)!.parent;
    while (one && one.props.importantForAccessibility !== "no-hide-descendants") one = one.parent;
    return one !== null;
  };
  await waitFor(() => expect(isBehind()).toBe(false));
  await press(/Create/);
  await waitFor(() => expect(isBehind()).toBe(true));
});
