// The system's keyboard, as it tells of itself.
import { emitToApp, expoModule, reactModule } from "../machine/modules";
import { isIos, kept } from "../machine/phone";

reactModule("KeyboardObserver", () => ({ addListener: () => {}, removeListeners: () => {} }));

/** The languages that fields have asked it for. */
export const askedLanguages = kept("askedLanguages", () => [] as string[]);

if (!isIos)
  expoModule("LocaleTextInput", () => ({
    setLocale: async (locale: string, inputTag: number) => {
      if (Number.isInteger(inputTag)) askedLanguages.push(locale);
    },
  }));

const window = 844;
const bars = isIos ? { top: 47, bottom: 34 } : { top: 47, bottom: 24 };
const height = 300;

const tell = (events: string[], screenY: number, covered: number) => {
  const endCoordinates = { screenX: 0, screenY, width: 390, height: covered };
  for (const event of events) emitToApp(event, { duration: 0, easing: "keyboard", endCoordinates });
};

/** The app's window reaches behind it: nothing in it moves by itself. */
export function showKeyboard(): void {
  if (isIos) tell(["keyboardWillShow", "keyboardDidShow"], window - height, height);
  else tell(["keyboardDidShow"], window - height, height - bars.bottom);
}

/** Android tells how high the window is between the system's bars, and not where the keyboard has gone. */
export function hideKeyboard(): void {
  if (isIos) tell(["keyboardWillHide", "keyboardDidHide"], window, height);
  else tell(["keyboardDidHide"], window - bars.top - bars.bottom, 0);
}
