import { NavigationContainer } from "@react-navigation/native";
import { createBottomTabNavigator } from "@react-navigation/bottom-tabs";
import { createStackNavigator } from "@react-navigation/stack";
import { configureStore } from "@reduxjs/toolkit";
import { format } from "date-fns";
import { registerRootComponent } from "expo";
import { Text } from "react-native";
import { GestureHandlerRootView } from "react-native-gesture-handler";
import Animated from "react-native-reanimated";
import { SafeAreaProvider } from "react-native-safe-area-context";
import Svg, { Circle } from "react-native-svg";
import { Provider, useSelector } from "react-redux";
import createSagaMiddleware from "redux-saga";

// The packages that the app needs for its first screen, each used once.
const sagas = createSagaMiddleware();
const store = configureStore({
  reducer: (state = { greeting: "Hello" }) => state,
  middleware: (getDefault) => getDefault().concat(sagas),
});
sagas.run(function* idle() {});

const today = format(new Date(), "EEEE");
const Stack = createStackNavigator();
const Tab = createBottomTabNavigator();

function Greeting() {
  const greeting = useSelector((state) => state.greeting);
  return (
    <Animated.View>
      <Svg width={20} height={20}>
        <Circle cx={10} cy={10} r={10} />
      </Svg>
      <Text>
        {greeting}, it is {today}.
      </Text>
    </Animated.View>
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
          <GestureHandlerRootView style={{ flex: 1 }}>
            <Stack.Navigator screenOptions={{ headerShown: false }}>
              <Stack.Screen name="Tabs" component={Tabs} />
            </Stack.Navigator>
          </GestureHandlerRootView>
        </SafeAreaProvider>
      </NavigationContainer>
    </Provider>
  );
}

registerRootComponent(App);
