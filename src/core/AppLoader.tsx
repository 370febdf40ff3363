import type { ReactNode } from "react";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { ConnectionValidator } from "#/services/ConnectionValidator";
import { OpenEntitiesLoader } from "#/texts/OpenEntitiesLoader";
import { AccessibilityListeners } from "./AccessibilityListeners";
import { FirstScreen } from "./FirstScreen";
import { NativeAppLoader } from "./NativeAppLoader";
import { useStartupEnd } from "./useStartupEnd";

type Member = (props: { children: ReactNode }) => ReactNode;

/** From the outermost to the innermost. A member exists only once all before it draw their children. */
const chain: Member[] = [
  NativeAppLoader,
  ConnectionValidator,
  OpenEntitiesLoader,
  AccessibilityListeners,
];

/** Leads from the restored store to the first screen. */
export function AppLoader() {
  useStartupEnd();
  return (
    <SafeAreaProvider>
      {chain.reduceRight<ReactNode>(
        (inner, Member) => (
          <Member>{inner}</Member>
        ),
        <FirstScreen />,
      )}
    </SafeAreaProvider>
  );
}
