import { StatusBar } from "react-native";
import { Provider } from "react-redux";
import { AppNavigationContainer } from "#/navigation/AppNavigationContainer";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { DialogHost } from "#/platform/dialog/DialogHost";
import { AppLoader } from "./AppLoader";
import { DrawingFailureBoundary } from "./DrawingFailureBoundary";
import { PersistenceGate } from "./savedState/PersistenceGate";
import { persistor, store } from "./store";

function Dialogs() {
  return <DialogHost fontSize={useScaledFontSize().fontSize} />;
}

export function App() {
  return (
    <Provider store={store}>
      <DrawingFailureBoundary>
        <PersistenceGate persistor={persistor}>
          <AppNavigationContainer>
            <StatusBar barStyle="dark-content" translucent backgroundColor="transparent" />
            <AppLoader />
          </AppNavigationContainer>
        </PersistenceGate>
      </DrawingFailureBoundary>
      <Dialogs />
    </Provider>
  );
}
