// Runs every import() of the app. Code that several late parts share is a script of its own, which is loaded before the
// first of them instead of with the first screen.
const asyncRequire = require("expo/internal/async-require-module");

let shared;

function loadShared() {
  const address = globalThis.sharedCode;
  if (!address) return undefined;
  shared ??= new Promise((resolve, reject) => {
    const script = document.createElement("script");
    script.src = address;
    script.onload = () => resolve();
    script.onerror = () => {
      shared = undefined;
      script.remove();
      reject(new Error(`Could not load ${address}`));
    };
    document.head.append(script);
  });
  return shared;
}

module.exports = Object.assign((...request) => {
  const loading = loadShared();
  return loading ? loading.then(() => asyncRequire(...request)) : asyncRequire(...request);
}, asyncRequire);
