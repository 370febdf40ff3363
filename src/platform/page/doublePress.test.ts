// @vitest-environment jsdom
import { afterEach, expect, it } from "vitest";
import "./doublePress";

afterEach(() => {
  document.body.innerHTML = "";
});

const press = (control: Element, detail: number) =>
  control.dispatchEvent(new MouseEvent("click", { bubbles: true, cancelable: true, detail }));

it.each([
  ["another control", "<button>Delete</button>", false],
  ["the same control on the screen behind", "<button>Go back</button>", true],
  ["a dialog's button of the same name", "<dialog open><button>Go back</button></dialog>", false],
])("decides whether the second click of a double press reaches %s", (_what, comesUp, isHeard) => {
  document.body.innerHTML = "<button>Go back</button>";
  press(document.querySelector("button")!, 1);
  document.body.innerHTML = comesUp;
  const control = document.querySelector("button")!;
  let presses = 0;
  control.addEventListener("click", () => presses++);
  press(control, 2);
  expect(presses).toBe(isHeard ? 1 : 0);
  press(control, 1);
  expect(presses).toBe(isHeard ? 2 : 1);
});
