import { NavigationContainer } from "@react-navigation/native";
import { createBottomTabNavigator } from "@react-navigation/bottom-tabs";
import { createStackNavigator } from "@react-navigation/stack";
import { configureStore } from "@reduxjs/toolkit";
import { registerRootComponent } from "expo";
import { Text, View } from "react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";
import Svg, { Circle } from "react-native-svg";
import { Provider, useSelector } from "react-redux";
import createSagaMiddleware from "redux-saga";

// The packages that the app needs for its first screen, each used once …
const sagas = createSagaMiddleware();
const store = configureStore({
  reducer: (state = { greeting: "Hello" }) => state,
  middleware: (getDefault) => getDefault().concat(sagas),
});
sagas.run(function* idle() {});

// … and, by default, those that it loads after the first screen.
const later = process.env.EXPO_PUBLIC_FIRST_SCREEN_ONLY ? undefined : require("./later");
const Frame = later?.Frame ?? View;
const Moving = later?.Moving ?? View;
const today = later?.today ?? "today";

const Stack = createStackNavigator();
const Tab = createBottomTabNavigator();

function Greeting() {
  const greeting = useSelector((state) => state.greeting);
  return (
    <Moving>
      <Svg width={20} height={20}>
        <Circle cx={10} cy={10} r={10} />
      </Svg>
      <Text>
        {greeting}, it is {today}.
      </Text>
    </Moving>
  );
}

const Tabs = () => (
  <Tab.Navigator>
    <Tab.Screen name="Greeting" component={Greeting} />
  </Tab.Navigator>
);

function App() {
  return (
    <Provider store={store}>
      <NavigationContainer>
        <SafeAreaProvider>
          <Frame style={{ flex: 1 }}>
            <Stack.Navigator screenOptions={{ headerShown: false }}>
              <Stack.Screen name="Tabs" component={Tabs} />
            </Stack.Navigator>
          </Frame>
        </SafeAreaProvider>
      </NavigationContainer>
    </Provider>
  );
}

registerRootComponent(App);
