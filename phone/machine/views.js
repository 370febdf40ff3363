// What draws is replaced by the packages' own test support; all else of them runs as it is.
const drawn = {
  "Components/ActivityIndicator/ActivityIndicator": "ActivityIndicator",
  "Components/RefreshControl/RefreshControl": "RefreshControl",
  "Components/ScrollView/ScrollView": "ScrollView",
  "Components/View/View": "View",
  "Components/View/ViewNativeComponent": "ViewNativeComponent",
  "Image/Image": "Image",
  "Modal/Modal": "Modal",
  "NativeComponent/NativeComponentRegistry": "NativeComponentRegistry",
  "ReactNative/RendererProxy": "RendererProxy",
  "ReactNative/UIManager": "UIManager",
  "ReactNative/requireNativeComponent": "requireNativeComponent",
  "Text/Text": "Text",
};
for (const [file, support] of Object.entries(drawn))
  jest.doMock(`react-native/Libraries/${file}`, () =>
    jest.requireActual(`@react-native/jest-preset/jest/mocks/${support}`),
  );

/** React Native's elements tell how far they are scrolled, but a field scrolls only to its selection. */
jest.doMock("react-native/Libraries/Components/TextInput/TextInput", () => {
  const support = jest.requireActual("@react-native/jest-preset/jest/mocks/TextInput");
  Object.defineProperties(support.default.prototype, {
    scrollTop: { get: () => 0 },
    scrollHeight: { get: () => 20 },
    setSelection: { value: () => {} },
  });
  return support;
});

jest.doMock("react-native-worklets", () => require("react-native-worklets/src/mock"));

/** The system tells the view how much of it the phone's edges cover as soon as it is on the screen. */
jest.doMock("react-native-safe-area-context/src/specs/NativeSafeAreaProvider", () => {
  const { Component, createElement } = require("react");
  const { View } = require("react-native");
  const { safeArea } = require("../native/RNCSafeAreaContext");
  return class SafeAreaProvider extends Component {
    componentDidMount() {
      setTimeout(() => this.props.onInsetsChange?.({ nativeEvent: safeArea }), 0);
    }
    render() {
      return createElement(View, this.props);
    }
  };
});

/** Nothing is laid out here, so that lists need to be told what is in view. */
const height = (pixels) => () => ({ x: 0, y: 0, width: 390, height: pixels });
const measuring = "@shopify/flash-list/dist/recyclerview/utils/measureLayout";
jest.doMock(measuring, () => ({
  ...jest.requireActual(measuring),
  measureParentSize: height(844),
  measureFirstChildLayout: height(844),
  measureItemLayout: height(80),
}));
