// Gives each journey an engine like the phones': without the globals that only Node has.
const { createRequire } = require("node:module");
const ReactNativeEnvironment = require("@react-native/jest-preset/jest/react-native-env");

const onlyInNode =
  /^(Abort|Blob|Broadcast|ByteLength|Close|Compression|CountQueuing|Crypto|Custom|DOMException|Decompression|Event|File$|FormData|Headers|Message|Navigator|Performance|Readable|Request|Response|Storage|SubtleCrypto|TextDecoderStream|TextEncoderStream|Transform|URL|WebAssembly|WebSocket|Writable|crypto|fetch|localStorage|navigator|sessionStorage|structuredClone)/;

const ofMachine = [
  "fetch",
  "setTimeout",
  "clearTimeout",
  "setInterval",
  "clearInterval",
  "setImmediate",
  "clearImmediate",
  "queueMicrotask",
];

module.exports = class PhoneEnvironment extends ReactNativeEnvironment {
  constructor(config, context) {
    super(config, context);
    const { global } = this;
    for (const name of Object.getOwnPropertyNames(global))
      if (onlyInNode.test(name)) delete global[name];
    // React Native's types lack these methods as well.
    for (const name of "toReversed toSorted toSpliced with".split(" "))
      delete global.Array.prototype[name];
    for (const name of "DisplayNames ListFormat PluralRules RelativeTimeFormat Segmenter".split(
      " ",
    ))
      delete global.Intl[name];
    // Some packages detect Node by these.
    delete global.process.release;
    delete global.process.versions;
    Object.assign(global, {
      // For the stand-ins and the journeys: the globals of Node itself.
      machine: {
        ...Object.fromEntries(ofMachine.map((name) => [name, globalThis[name]])),
        require: createRequire(__filename),
      },
      window: global,
      nativeFabricUIManager: {},
      __DEV__: false,
      // React schedules its work by itself, as on a phone.
      IS_REACT_ACT_ENVIRONMENT: false,
      IS_REACT_NATIVE_TEST_ENVIRONMENT: true,
    });
    const { phoneSystem, phoneSettings } = global;
    Object.assign(global.process.env, phoneSettings, {
      EXPO_OS: phoneSystem,
      RNTL_SKIP_AUTO_CLEANUP: "true",
    });
  }
};
