// First, since every module after it makes styles.
import "#/platform/styles";
// Early, so that the saved state is at hand when the code has been read.
import "#/platform/storage";
import { registerRootComponent } from "expo";
import { AppRegistry, LogBox } from "react-native";
import { App } from "#/core/App";
import { prepareAudioRecordingStorage } from "#/live_translate/recordingStorage";
import { splashScreen } from "#/platform/splashScreen";
import { EnvironmentConfig } from "#/services/environment";

splashScreen.keep();
prepareAudioRecordingStorage().catch(() => {
  // Tried again by the first recording, which can tell the user.
});

if (__DEV__) {
  LogBox.ignoreLogs(["Require cycle:", "`new NativeEventEmitter()`"]);
  if (EnvironmentConfig.LOG_BOX_DISABLED) LogBox.ignoreAllLogs();
}

AppRegistry.registerComponent("KVO", () => App);
registerRootComponent(App);
