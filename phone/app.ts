// Drives the phone: starts and ends the app, presses and types as a user does.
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
/** Each test has a new phone. On a busy machine a second try tells a late answer from a wrong one. */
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

/** Every stand-in lies in this folder and registers itself. */
const native = path.join(__dirname, "native");

/** Starts the app in a process of its own. What the phone keeps from earlier ones is there. */
export async function startApp(): Promise<void> {
  if (running) throw new Error("The app runs already: end it first.");
  running = new AppProcess();
  jest.resetModules();
  require("./machine/modules").installModules(running);
  // Before the engine's `setImmediate` is there, which lets nothing else come between.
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

/** Ends the app in the middle of whatever it does, as a phone may at any time. */
export function endApp(): void {
  running?.end();
  running = null;
}

/** The user looks at another app. */
export const leaveApp = () => setAppState("background");
export const returnToApp = () => setAppState("active");

/** Counted in turns, not in time: while much code is read for the first time, the app gets no turn either. */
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

/** What stands on the screen. */
export const shown = () =>
  library.screen
    .queryAllByText(/./)
    .map((one) => one.children.filter((child) => typeof child === "string").join(""))
    .join(" | ");

/** Only a wait in vain reads the whole screen, to tell what is there instead. */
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

/** Waits until a user sees this text. */
export const see = (text: Name) =>
  find(`text ${text}`, () => library.screen.queryAllByText(text).at(-1));

/** Waits for something that has no text: by its test id. */
export const seeSign = (testId: string) =>
  find(`sign ${testId}`, () => library.screen.queryAllByTestId(testId).at(-1));

const pressable = /^(button|tab|link|radio|checkbox|switch|menuitem|option)$/;

/** Presses the button, tab or row of this name, once it stays: no finger is as quick as a screen that is being built. */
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

/** Presses a button of the system's dialog that lies over the app. */
export async function answer(name: string): Promise<void> {
  const button = await find(`dialog that offers ${name}`, () =>
    dialogs.at(-1)?.buttons.find(({ text }) => text === name),
  );
  button.press();
}

/** The field of this name, once it is there. */
export const findField = (name: Name) =>
  find(`field ${name}`, () =>
    library.screen
      .queryAllByLabelText(name)
      .findLast((one) => (one.type as unknown) === "TextInput"),
  );

/** Types into the field of this name. */
export const type = async (name: Name, text: string): Promise<void> =>
  library.userEvent.type(await findField(name), text);

/** What stands in the field of this name. */
export const read = async (name: Name): Promise<string> => (await findField(name)).props.value;
