import { StatusBar } from "react-native";
import { Provider } from "react-redux";
import { AppNavigationContainer } from "#/navigation/AppNavigationContainer";
import { DialogHost } from "#/platform/dialog/DialogHost";
import { selectTextScaleMultiplier } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { AppLoader } from "./AppLoader";
import { DrawingFailureBoundary } from "./DrawingFailureBoundary";
import { PersistenceGate } from "./savedState/PersistenceGate";
import { persistor, store } from "./store";

/** The dialogs stand below the store, and yet grow with the text size. */
function Dialogs() {
  return <DialogHost textScale={useAppSelector(selectTextScaleMultiplier)} />;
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
