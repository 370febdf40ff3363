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
  ["the same one of the screen behind", "<button>Go back</button>", true],
  ["an answer named like what asked", "<dialog open><button>Go back</button></dialog>", false],
])("knows whether the second half of a press is meant for %s", (_what, comesUp, isHeard) => {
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
