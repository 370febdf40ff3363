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

/** From the outermost to the innermost. A member exists only once all before it draw their children. */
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

/** Leads from the restored store to the first screen. */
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
