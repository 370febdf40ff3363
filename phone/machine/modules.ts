// The native modules, as JavaScript finds them. Each is created at its first use, once in each process of the app.
import type { AppProcess } from "./AppProcess";
import { once } from "./phone";

type Methods = Record<string, unknown>;
type Make<Native> = (native: Native) => object;

/** The part of a module's own object that the native side uses. */
interface ExpoHalf {
  emit(event: string, body?: unknown): void;
}

export interface ReactHalf {
  /** Reaches all listeners in the app, since the names of these events are global. */
  emit(event: string, ...body: unknown[]): void;
}

type Callback = (...args: unknown[]) => unknown;

const shared = once("modules", () => ({
  expoHalves: new Map<string, Make<ExpoHalf>>(),
  reactHalves: new Map<string, Make<ReactHalf>>(),
  callable: new Map<string, () => Record<string, Callback>>(),
  running: null as AppProcess | null,
}));

/** Replaces a native module that a package registers with Expo's `Module`. */
export const expoModule = (name: string, make: Make<ExpoHalf>) =>
  void shared.expoHalves.set(name, make);

/** Replaces a native module of React Native's own type. */
export const reactModule = (name: string, make: Make<ReactHalf>) =>
  void shared.reactHalves.set(name, make);

/** The running process of the app. Stand-ins register there what must end with it. */
export function appProcess(): AppProcess {
  if (!shared.running) throw new Error("No app is running on this phone.");
  return shared.running;
}

/** Sends an event of a React Native module to the app's thread. */
export function emitToApp(event: string, ...body: unknown[]): void {
  if (shared.running?.isAlive)
    shared.callable
      .get("RCTDeviceEventEmitter")?.()
      .emit?.(event, ...body);
}

/** Ignores calls from a process that has ended. */
function guard(process: AppProcess, target: object, methods: object): object {
  for (const [name, described] of Object.entries(Object.getOwnPropertyDescriptors(methods))) {
    const { value } = described;
    const isClass =
      typeof value === "function" && /^class\b/.test(Function.prototype.toString.call(value));
    if (typeof value === "function" && !isClass)
      described.value = (...args: unknown[]) => {
        if (!process.isAlive) return new Promise(() => {});
        const answer = (value as Callback).apply(target, args);
        return answer instanceof Promise ? process.whileAlive(answer) : answer;
      };
    Object.defineProperty(target, name, { ...described, configurable: true });
  }
  return target;
}

function lazily(make: (name: string) => object | undefined): Methods {
  const made = new Map<string, object | undefined>();
  const get = (name: string) => {
    if (!made.has(name)) made.set(name, make(name));
    return made.get(name);
  };
  return new Proxy({}, { get: (_, name) => (typeof name === "string" ? get(name) : undefined) });
}

/** Adds the native modules to a new engine, before any code of the app is loaded. */
export function installModules(process: AppProcess): void {
  shared.running = process;
  shared.callable.clear();
  Object.assign(globalThis, {
    RN$Bridgeless: true,
    RN$useAlwaysAvailableJSErrorHandling: true,
    RN$registerCallableModule: (name: string, find: () => Record<string, Callback>) =>
      shared.callable.set(name, find),
    HermesInternal: { hasPromise: () => true, getRuntimeProperties: () => ({}) },
    nativeModuleProxy: lazily((name) => {
      const make = shared.reactHalves.get(name);
      return make && guard(process, {}, make({ emit: emitToApp }));
    }),
    expo: undefined,
  });
  // The package's own classes for platforms without its native code.
  require("expo-modules-core/src/polyfill/dangerous-internal").installExpoGlobalPolyfill();
  expo.modules = lazily((name) => {
    const make = shared.expoHalves.get(name);
    if (!make) return undefined;
    const module = new expo.NativeModule<Record<string, (body: unknown) => void>>();
    const emit = (event: string, body?: unknown) => process.isAlive && module.emit(event, body);
    return guard(process, module, make({ emit }));
  });
}
