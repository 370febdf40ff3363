// Makes the iOS app start by scenes. From iOS 27 on, apps that start in the former way are ended.
const { withAppDelegate, withInfoPlist } = require("expo/config-plugins");

/** Creates the window and starts React Native, which the scene does now. */
const formerStart = /^#if os\(iOS\) \|\| os\(tvOS\)\n {4}window = UIWindow\([\s\S]*?\n#endif\n+/m;
const formerClass = "class AppDelegate: ExpoAppDelegate {";

function startByScene(code) {
  if (!formerStart.test(code) || !code.includes(formerClass))
    throw new Error("Expo writes another AppDelegate now: see whether it starts by scenes itself.");
  return code
    .replace(formerStart, "")
    .replace(formerClass, "class AppDelegate: ExpoAppDelegate, ExpoReactNativeFactoryProvider {");
}

const scenes = {
  UIApplicationSupportsMultipleScenes: false,
  UISceneConfigurations: {
    UIWindowSceneSessionRoleApplication: [
      {
        UISceneConfigurationName: "Default Configuration",
        UISceneDelegateClassName: "EXExpoAppSceneDelegate",
      },
    ],
  },
};

module.exports = (config) =>
  withAppDelegate(
    withInfoPlist(config, (change) => {
      change.modResults.UIApplicationSceneManifest = scenes;
      return change;
    }),
    (change) => {
      change.modResults.contents = startByScene(change.modResults.contents);
      return change;
    },
  );
