import { registerRootComponent } from "expo";
import { AppRegistry, LogBox } from "react-native";
import { prepareAudioRecordingStorage } from "#/live_translate/microphone/recordingStorage";
import { keptSounds } from "#/platform/keptSounds";
import { splashScreen } from "#/platform/splashScreen";
import { EnvironmentConfig } from "#/services/environment";
import { App } from "./App";

splashScreen.keep();
prepareAudioRecordingStorage().catch(() => {
  // The first recording tries again, and tells the user if that fails.
});

// Deletes sounds that former runs have left. After a failure the next start tries again.
keptSounds.clear().catch(() => {});

if (__DEV__) {
  LogBox.ignoreLogs(["Require cycle:", "`new NativeEventEmitter()`"]);
  if (EnvironmentConfig.LOG_BOX_DISABLED) LogBox.ignoreAllLogs();
}

AppRegistry.registerComponent("KVO", () => App);
registerRootComponent(App);
