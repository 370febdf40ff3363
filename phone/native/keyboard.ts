// The events and languages of the system's keyboard.
import { emitToApp, expoModule, reactModule } from "../machine/modules";
import { isIos, kept } from "../machine/phone";

reactModule("KeyboardObserver", () => ({ addListener: () => {}, removeListeners: () => {} }));

/** The languages that fields have requested. */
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

/** The keyboard covers the app's window, whose size doesn't change. */
export function showKeyboard(): void {
  if (isIos) tell(["keyboardWillShow", "keyboardDidShow"], window - height, height);
  else tell(["keyboardDidShow"], window - height, height - bars.bottom);
}

/** Android reports the height of the window between the system's bars, but not where the keyboard was. */
export function hideKeyboard(): void {
  if (isIos) tell(["keyboardWillHide", "keyboardDidHide"], window, height);
  else tell(["keyboardDidHide"], window - bars.top - bars.bottom, 0);
}
