import { NotHereYet } from "#/design/states/NotHereYet";
import { Routes } from "#/routes/routes";
import { screens } from "./screens";
import { StackOfScreens } from "./StackOfScreens";
import { useDefaultTransition } from "./transitions";

export function SignedOutStack() {
  const transition = useDefaultTransition();
  return (
    <StackOfScreens
      screens={{
        LandingScreen: { view: NotHereYet },
        UserLanguageSelector: {
          view: screens.UserLanguageSelector,
          header: "generic",
          title: "appLanguage",
        },
      }}
      initialRouteName={Routes.LandingScreen}
      getOptions={() => transition}
    />
  );
}
