import type { ReactNode } from "react";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { LiveTranslatePermissionsLoader } from "#/live_translate/LiveTranslatePermissionsLoader";
import { LoginValidator } from "#/account/LoginValidator";
import { PersonalizationLoader } from "#/library/PersonalizationLoader";
import { NavigationProvider } from "#/navigation/NavigationProvider";
import { ClinicValidator } from "#/organization/ClinicValidator";
import { InterpreterServicesInitialLoader } from "#/organization/InterpreterServicesInitialLoader";
import { OrganizationValidator } from "#/organization/OrganizationValidator";
import { ConnectionValidator } from "#/services/ConnectionValidator";
import { DeviceRegistrator } from "#/services/DeviceRegistrator";
import { CustomerIoSetup } from "#/services/telemetry/CustomerIoSetup";
import { LabelImagesLoader } from "#/texts/LabelImagesLoader";
import { OpenEntitiesLoader } from "#/texts/OpenEntitiesLoader";
import { ProtectedEntitiesLoader } from "#/texts/ProtectedEntitiesLoader";
import { UserFeatureFlagsLoader } from "#/texts/UserFeatureFlagsLoader";
import { AccessibilityListeners } from "./AccessibilityListeners";
import { NativeAppLoader } from "./NativeAppLoader";
import { useStartupEnd } from "./useStartupEnd";

type Member = (props: { children: ReactNode }) => ReactNode;

/** The start-up gates, in order. Each one starts once all gates before it have let the user through. */
const chain: Member[] = [
  NativeAppLoader,
  ConnectionValidator,
  DeviceRegistrator,
  OpenEntitiesLoader,
  UserFeatureFlagsLoader,
  ProtectedEntitiesLoader,
  AccessibilityListeners,
  LoginValidator,
  OrganizationValidator,
  ClinicValidator,
  InterpreterServicesInitialLoader,
  PersonalizationLoader,
  LabelImagesLoader,
  LiveTranslatePermissionsLoader,
  CustomerIoSetup,
];

/** Runs the start-up gates, and then shows the first screen. */
export function AppLoader() {
  useStartupEnd();
  return (
    <SafeAreaProvider>
      {chain.reduceRight<ReactNode>(
        (inner, Member) => (
          <Member>{inner}</Member>
        ),
        <NavigationProvider />,
      )}
    </SafeAreaProvider>
  );
}
