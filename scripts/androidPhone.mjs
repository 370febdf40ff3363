// Finds the phone or emulator that `npm run phone` installs the app on.
import { spawn, spawnSync } from "node:child_process";
import { existsSync } from "node:fs";
import path from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { say, stop } from "./setup.mjs";

const START_MS = 180_000;

function tool(folder, name) {
  const file = path.join(process.env.ANDROID_HOME ?? "", folder, name);
  return process.env.ANDROID_HOME && existsSync(file) ? file : name;
}

function adb(...args) {
  const { error, stdout, stderr, status } = spawnSync(tool("platform-tools", "adb"), args, {
    encoding: "utf8",
  });
  if (error)
    stop(
      "There is no adb: install the Android tools (Android Studio brings them), and set ANDROID_HOME to their folder.",
    );
  return { isDone: status === 0, text: `${stdout}${stderr}`.trim() };
}

/** Each phone and emulator with its state: "device" once it can be used. */
const connected = () =>
  [...adb("devices").text.matchAll(/^(\S+)\t(\S+)$/gm)].map(([, serial, state]) => ({
    serial,
    state,
  }));
const ready = () => connected().filter(({ state }) => state === "device");

async function startEmulator() {
  const emulator = tool("emulator", "emulator");
  const { stdout } = spawnSync(emulator, ["-list-avds"], { encoding: "utf8" });
  // The emulator may write messages above the names.
  const name = stdout?.match(/^[\w.-]+$/m)?.[0];
  if (!name)
    stop(
      "There is no phone: connect one that allows USB debugging, or create an emulator in Android Studio's Device Manager.",
    );
  say(`Starting the emulator ${name} …`);
  const started = spawn(emulator, ["-avd", name], { detached: true, stdio: "ignore" });
  started.unref();
  for (const end = Date.now() + START_MS; Date.now() < end && started.exitCode === null;) {
    await wait(1000);
    const [phone] = ready();
    if (phone && adb("-s", phone.serial, "shell", "getprop", "sys.boot_completed").text === "1")
      return;
  }
  stop(`The emulator ${name} doesn't start: try it in Android Studio.`);
}

/** Forwards the server's port to the connected phones, since the server only answers this computer. */
export async function forwardServerPort(port) {
  const phones = connected();
  if (phones.some(({ state }) => state === "unauthorized") && ready().length === 0)
    stop("The phone doesn't trust this computer yet: unlock it and allow USB debugging.");
  if (ready().length === 0) await startEmulator();
  for (const { serial } of ready()) {
    const { isDone, text } = adb("-s", serial, "reverse", `tcp:${port}`, `tcp:${port}`);
    if (!isDone) stop(`The phone ${serial} can't reach the server on this computer:\n${text}`);
  }
}
