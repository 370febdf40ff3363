// What the compiler can't take fails the build, and isn't just left as slow as it is.
const reactCompiler = { "react-compiler": { panicThreshold: "all_errors" } };

module.exports = (api) => {
  const web = api.caller((caller) => caller?.platform === "web");
  if (!web) return { presets: [["babel-preset-expo", reactCompiler]] };
  return {
    presets: [["babel-preset-expo", { ...reactCompiler, worklets: false, reanimated: false }]],
    // The browser has one thread: the copies of the code that phones hand to their second one only cost size.
    plugins: [["react-native-worklets/plugin", { omitNativeOnlyData: true }]],
  };
};
