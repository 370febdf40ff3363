import { createStackNavigator, type StackNavigationOptions } from "@react-navigation/stack";
import type { ComponentProps, ComponentType } from "react";
import type { StackHeaderOptions } from "#/design/headers/StackHeaderOptions";
import { isWebBuild } from "#/platform/target";
import { useAppSelector } from "#/state/storeAccess";
import { getIdReader } from "#/routes/screenIds";
import { getAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { headers, type HeaderKind } from "./headers";
import { drawScene } from "./Scene";

/** A line in a navigator's table of screens. */
export interface ScreenEntry {
  view: ComponentType;
  /** Left out if the view draws its own. */
  header?: HeaderKind;
  title?: AppTextKey;
  options?: StackHeaderOptions;
  initialParams?: object;
}
type ScreenTable = Record<string, ScreenEntry>;

const Stack = createStackNavigator();
const screenOptions: StackNavigationOptions = {
  headerMode: "screen",
  // Otherwise the card is as high as its content, and lists inside can't scroll.
  cardStyle: { flex: 1 },
};

interface StackOfScreensProps {
  screens: ScreenTable;
  initialRouteName: string;
  getOptions: (routeName: string) => StackNavigationOptions;
  router?: ComponentProps<typeof Stack.Navigator>["UNSTABLE_router"];
}

/** Draws a stack navigator from a table of screens. */
export function StackOfScreens({
  screens,
  initialRouteName,
  getOptions,
  router,
}: StackOfScreensProps) {
  const appTexts = useAppSelector((state) => state.entities.appTexts);
  const userLocale = useAppSelector((state) => state.settings.userLocale);
  return (
    <Stack.Navigator
      initialRouteName={initialRouteName}
      UNSTABLE_router={router}
      screenLayout={isWebBuild ? drawScene : undefined}
      screenOptions={isWebBuild ? { ...screenOptions, detachPreviousScreen: false } : screenOptions}
    >
      {Object.entries(screens).map(([name, { view, header, title, options, initialParams }]) => {
        const ownOptions: StackHeaderOptions = {
          headerTitle: title && getAppText(appTexts, userLocale, title),
          ...options,
        };
        return (
          <Stack.Screen
            key={name}
            name={name}
            component={view}
            getId={getIdReader(name)}
            initialParams={initialParams}
            options={{
              ...(ownOptions as StackNavigationOptions),
              ...(header ? { header: headers[header] } : { headerShown: false }),
              ...getOptions(name),
            }}
          />
        );
      })}
    </Stack.Navigator>
  );
}
