// Controls the phone: starts and ends the app, and presses and types like a user.
import { readdirSync } from "node:fs";
import path from "node:path";
import { afterAll, afterEach, beforeAll, beforeEach, jest } from "@jest/globals";
import type { ReactTestInstance } from "react-test-renderer";
import { Control } from "../server/testing/Control";
import { startTestServer } from "../server/testing/startTestServer";
import { AppProcess } from "./machine/AppProcess";
import { removePhone, renewPhone } from "./machine/phone";
import { dialogs } from "./native/dialogs";
import { setAppState } from "./native/reactNative";

type Library = typeof import("@testing-library/react-native/pure");
type Name = string | RegExp;

let running: AppProcess | null = null;
let library: Library;

/** The journey's own server. */
export let control: Control;
let stopServer = () => {};

beforeAll(async () => {
  const { server, origin } = await startTestServer("dist/none");
  stopServer = () => void server.kill();
  control = new Control(origin, machine.fetch);
  process.env.EXPO_PUBLIC_API_BASE_URL = origin;
});
/** Each test has a new phone. On a busy CI machine a second try tells a late response from a wrong one. */
jest.retryTimes(process.env.CI ? 1 : 0);
beforeEach(async () => {
  renewPhone();
  await control.reset();
  if (process.env.ANSWER_WAYS === "all") await control.ways("all");
});
afterEach(endApp);
afterAll(() => {
  stopServer();
  removePhone();
});

/** Every stand-in is a file in this folder and registers itself. */
const native = path.join(__dirname, "native");

/** Starts the app in a process of its own. Data that earlier processes have saved is still there. */
export async function startApp(): Promise<void> {
  if (running) throw new Error("The app runs already: end it first.");
  running = new AppProcess();
  jest.resetModules();
  require("./machine/modules").installModules(running);
  // Loaded before the engine's `setImmediate` exists: with it, React would let nothing else run in between.
  require("scheduler");
  for (const file of readdirSync(native)) require(path.join(native, file));
  require("expo/virtual/streams");
  require("react-native/src/private/setup/setUpDefaultReactNativeEnvironment").default(false);

  const { AppRegistry } = require("react-native") as typeof import("react-native");
  const { createElement } = require("react") as typeof import("react");
  library = require("@testing-library/react-native/pure") as Library;
  const register = jest.spyOn(AppRegistry, "registerComponent");
  require("../index");
  const root = register.mock.calls.findLast(([name]) => name === "main")?.[1]();
  if (!root) throw new Error("The app registered no root view.");
  library.render(createElement(root));
}

/** Ends the app at any moment, as a phone may do. */
export function endApp(): void {
  running?.end();
  running = null;
}

/** The user switches to another app. */
export const leaveApp = () => setAppState("background");
export const returnToApp = () => setAppState("active");

/** Counts turns instead of time: while much code loads for the first time, the app gets no turn either. */
const patience = 200;

export async function waitFor<T>(check: () => T | Promise<T>): Promise<T> {
  for (let turn = 1; ; turn++) {
    try {
      return await check();
    } catch (error) {
      if (turn === patience) throw error;
    }
    await new Promise((resolve) => machine.setTimeout(resolve, 100));
  }
}

/** All texts on the screen. */
export const shown = () =>
  library.screen
    .queryAllByText(/./)
    .map((one) => one.children.filter((child) => typeof child === "string").join(""))
    .join(" | ");

/** The text of the whole screen is read only for the error message after a failed wait. */
async function find<T>(what: string, look: () => T | undefined): Promise<T> {
  try {
    return await waitFor(() => {
      const found = look();
      if (found === undefined) throw new Error(what);
      return found;
    });
  } catch {
    throw new Error(`There is no ${what}. The screen shows: ${shown()}`);
  }
}

/** Waits until this text is on the screen. */
export const see = (text: Name) =>
  find(`text ${text}`, () => library.screen.queryAllByText(text).at(-1));

/** Waits for an element without text, by its test id. */
export const seeSign = (testId: string) =>
  find(`sign ${testId}`, () => library.screen.queryAllByTestId(testId).at(-1));

const pressable = /^(button|tab|link|radio|checkbox|switch|menuitem|option)$/;

/**
 * Presses the button, tab or row of this name once it no longer changes: a user isn't as quick as a screen that is
 * still rendering.
 */
export async function press(name: Name): Promise<void> {
  let last: ReactTestInstance | undefined;
  const found = await find(`button ${name}`, () => {
    const before = last;
    last = library.screen.queryAllByRole(pressable, { name, disabled: false }).at(-1);
    return last === before ? last : undefined;
  });
  await library.userEvent.press(found);
}

const findSwitch = (name: Name, isOn: boolean) =>
  find(`switch ${name} that is ${isOn ? "on" : "off"}`, () =>
    library.screen
      .queryAllByLabelText(name)
      .findLast(
        ({ type, props }) => /Switch/.test(String(type)) && (props.on ?? props.value) === isOn,
      ),
  );

/** Waits until the switch of this name is on. */
export const seeOn = (name: Name) => findSwitch(name, true);

export const turnOn = async (name: Name): Promise<void> =>
  library.fireEvent(await findSwitch(name, false), "valueChange", true);

/** Presses a button of the system's dialog. */
export async function answer(name: string): Promise<void> {
  const button = await find(`dialog that offers ${name}`, () =>
    dialogs.at(-1)?.buttons.find(({ text }) => text === name),
  );
  button.press();
}

/** Waits for the field of this name. */
export const findField = (name: Name) =>
  find(`field ${name}`, () =>
    library.screen
      .queryAllByLabelText(name)
      .findLast((one) => (one.type as unknown) === "TextInput"),
  );

/** Types into the field of this name. */
export const type = async (name: Name, text: string): Promise<void> =>
  library.userEvent.type(await findField(name), text);

/** The text in the field of this name. */
export const read = async (name: Name): Promise<string> => (await findField(name)).props.value;
