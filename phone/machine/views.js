// Components that draw are replaced by the packages' own mocks. All other code of the packages runs unchanged.
const drawn = {
  "Components/ActivityIndicator/ActivityIndicator": "ActivityIndicator",
  "Components/RefreshControl/RefreshControl": "RefreshControl",
  "Components/ScrollView/ScrollView": "ScrollView",
  "Components/View/View": "View",
  "Components/View/ViewNativeComponent": "ViewNativeComponent",
  "Image/Image": "Image",
  "Modal/Modal": "Modal",
  "NativeComponent/NativeComponentRegistry": "NativeComponentRegistry",
  "ReactNative/UIManager": "UIManager",
  "ReactNative/requireNativeComponent": "requireNativeComponent",
  "Text/Text": "Text",
};

/** There is no layout: each view reports the size of the phone once it is mounted. */
const width = 390;
const height = 844;
const sized = {
  componentDidMount() {
    if (!this.props.onLayout) return;
    const layout = { x: 0, y: 0, width, height };
    const tell = () =>
      this.props.onLayout?.({ persist() {}, currentTarget: this, nativeEvent: { layout } });
    this.layoutTimer = setTimeout(tell, 0);
  },
  componentWillUnmount() {
    clearTimeout(this.layoutTimer);
  },
  measure: (tell) => tell(0, 0, width, height, 0, 0),
  measureInWindow: (tell) => tell(0, 0, width, height),
  measureLayout: (_parent, tell) => tell(0, 0, width, height),
};

function supportFor(view) {
  const preset = "@react-native/jest-preset/jest";
  Object.assign(jest.requireActual(`${preset}/MockNativeMethods`).default, sized);
  return jest.requireActual(`${preset}/mocks/${view}`);
}

for (const [file, view] of Object.entries(drawn))
  jest.doMock(`react-native/Libraries/${file}`, () => supportFor(view));

/** The system identifies each view by a number. */
const numbers = new WeakMap();
let last = 0;
jest.doMock("react-native/Libraries/ReactNative/RendererProxy", () => ({
  ...supportFor("RendererProxy"),
  findNodeHandle(view) {
    if (!view) return null;
    if (!numbers.has(view)) numbers.set(view, ++last);
    return numbers.get(view);
  },
}));

/** React Native's elements report how far they are scrolled. A field scrolls only to its selection. */
jest.doMock("react-native/Libraries/Components/TextInput/TextInput", () => {
  const support = supportFor("TextInput");
  Object.defineProperties(support.default.prototype, {
    scrollTop: { get: () => 0 },
    scrollHeight: { get: () => 20 },
    setSelection: { value: () => {} },
  });
  return support;
});

/** Values that animations pass to their thread are copied, which not all values support. */
function checkCopies(value, checked = new Set()) {
  const isWorklet = typeof value === "function" && value.__closure;
  if (!isWorklet && (typeof value !== "object" || value === null)) return;
  if (checked.has(value) || value._isReanimatedSharedValue) return;
  checked.add(value);
  const kind = Object.getPrototypeOf(value)?.constructor.name ?? "Object";
  if (!/^(Function|Object|Array|Map|Set|RegExp|Error|ArrayBuffer|.*Array|DataView)$/.test(kind))
    throw new Error(`[Worklets] Cannot copy value of type \`${kind}\`.`);
  for (const part of Object.values(isWorklet ? value.__closure : value)) checkCopies(part, checked);
}

jest.doMock("react-native-worklets", () => {
  const support = require("react-native-worklets/src/mock");
  const scheduleOnUI = (worklet, ...args) => {
    checkCopies([worklet, args]);
    return support.scheduleOnUI(worklet, ...args);
  };
  return { ...support, scheduleOnUI };
});

/** The system reports the safe area as soon as the view is mounted. */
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

/** Lists measure their rows in a way of their own. */
const sizeOf = (pixels) => () => ({ x: 0, y: 0, width, height: pixels });
const measuring = "@shopify/flash-list/dist/recyclerview/utils/measureLayout";
jest.doMock(measuring, () => ({
  ...jest.requireActual(measuring),
  measureParentSize: sizeOf(height),
  measureFirstChildLayout: sizeOf(height),
  measureItemLayout: sizeOf(80),
}));
