module.exports = (api) => {
  const web = api.caller((caller) => caller?.platform === "web");
  if (!web) return { presets: ["babel-preset-expo"] };
  return {
    presets: [["babel-preset-expo", { worklets: false, reanimated: false }]],
    // The browser has one thread: the copies of the code that phones hand to their second one only cost size.
    plugins: [["react-native-worklets/plugin", { omitNativeOnlyData: true }]],
  };
};
