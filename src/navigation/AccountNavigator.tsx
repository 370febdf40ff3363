import {
  createStackNavigator,
  type StackHeaderProps,
  type StackNavigationOptions,
} from "@react-navigation/stack";
import { useState } from "react";
import { StyleSheet } from "react-native";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { GenericHeaderSetting } from "#/design/headers/GenericHeaderSetting";
import type { StackHeaderOptions } from "#/design/headers/StackHeaderOptions";
import { lazyScreen } from "#/design/states/lazyScreen";
import { atomColors } from "#/design/tokens/atomColors";
import { isWebBuild } from "#/platform/target";
import type { RouteParams } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { AccountHeaderSettings } from "#/account/AccountHeaderSettings";
import { selectSignedOutReasonKey } from "#/account/authSection";
import { LandingHeader } from "#/account/landing/LandingHeader";
import { LandingScreen } from "#/account/landing/LandingScreen";
import { Login } from "#/account/signIn/Login";

const UserLanguageSelector = lazyScreen(() =>
  import("#/languages/UserLanguageSelector").then((room) => room.UserLanguageSelector),
);

const Register = lazyScreen(() =>
  import("#/account/register/Register").then((room) => room.Register),
);
const Feedback = lazyScreen(() =>
  import("#/settings/feedback/Feedback").then((room) => room.Feedback),
);
const PasswordLogin = lazyScreen(() =>
  import("#/account/signIn/PasswordLogin").then((room) => room.PasswordLogin),
);
const OrganizationSsoLogin = lazyScreen(() =>
  import("#/account/signIn/OrganizationSsoLogin").then((room) => room.OrganizationSsoLogin),
);

const ResetPassword = lazyScreen(() =>
  import("#/account/password/ResetPassword").then((room) => room.ResetPassword),
);

const Stack = createStackNavigator<RouteParams>();

const generic = ({ options, route }: StackHeaderProps) => (
  <GenericHeaderSetting options={options as StackHeaderOptions} route={route} />
);
const account = ({ options }: StackHeaderProps) => (
  <AccountHeaderSettings options={options as StackHeaderOptions} />
);
const landing = () => <LandingHeader />;

/** Our headers read more options than the navigator's types have. */
const titled = (options: StackHeaderOptions) => options as StackNavigationOptions;

/** Everything that a signed-out user can reach. */
export function AccountNavigator() {
  const reason = useAppSelector(selectSignedOutReasonKey);
  const reduceMotion = useAppSelector(selectAccessibilityReduceMotion);
  // After a forced sign-out the login screen comes first, since it shows the reason.
  const [firstRoute] = useState(reason ? Routes.Login : Routes.LandingScreen);
  const languageTitle = useAppText("appLanguage");
  const loginTitle = useAppText("login");
  const registerTitle = useAppText("createAccount");
  const animation = isWebBuild ? "none" : reduceMotion ? "fade_from_bottom" : "default";

  return (
    <Stack.Navigator
      initialRouteName={firstRoute}
      screenOptions={{ headerMode: "screen", cardStyle: styles.card, header: generic, animation }}
    >
      <Stack.Screen
        name={Routes.Feedback}
        component={Feedback}
        options={titled({ headerTitle: "" })}
      />
      <Stack.Screen
        name={Routes.UserLanguageSelector}
        component={UserLanguageSelector}
        options={titled({ headerTitle: languageTitle })}
      />
      <Stack.Screen
        name={Routes.LandingScreen}
        component={LandingScreen}
        options={{ header: landing }}
      />
      <Stack.Screen
        name={Routes.Login}
        component={Login}
        options={{ header: account, headerTitle: loginTitle }}
      />
      <Stack.Screen
        name={Routes.PasswordLogin}
        component={PasswordLogin}
        options={{ headerTitle: "" }}
      />
      <Stack.Screen
        name={Routes.OrganizationSsoLogin}
        component={OrganizationSsoLogin}
        options={{ headerTitle: "" }}
      />
      <Stack.Screen
        name={Routes.Register}
        component={Register}
        options={{ header: account, headerTitle: registerTitle }}
      />
      <Stack.Screen
        name={Routes.ResetPassword}
        component={ResetPassword}
        options={{ headerTitle: "" }}
      />
    </Stack.Navigator>
  );
}

const styles = StyleSheet.create({ card: { flex: 1, backgroundColor: atomColors.N10White } });
