// The system's dialogs, which cover the app until the user has chosen.
import { reactModule } from "../machine/modules";
import { isIos, kept } from "../machine/phone";
import { front } from "./reactNative";

interface Dialog {
  title: string;
  message: string;
  buttons: { text: string; press: () => void }[];
  /** Called on Android when another dialog replaces this one. */
  replace?: () => void;
}

export const dialogs = kept("dialogs", () => [] as Dialog[]);

function show(dialog: Dialog): void {
  const buttons = dialog.buttons.map(({ text, press }) => ({
    text,
    press: () => {
      dialogs.splice(dialogs.indexOf(shown), 1);
      press();
    },
  }));
  const shown = { ...dialog, buttons };
  dialogs.push(shown);
}

interface AndroidDialog {
  title?: string;
  message?: string;
  buttonPositive?: string;
  buttonNegative?: string;
  buttonNeutral?: string;
}

interface IosDialog {
  title?: string;
  message?: string;
  /** Each has one text, with its number as the key. */
  buttons?: Record<string, string>[];
}

const keys = { buttonPositive: -1, buttonNegative: -2, buttonNeutral: -3 };

if (isIos)
  reactModule("AlertManager", () => ({
    alertWithArgs: (
      { title = "", message = "", buttons = [] }: IosDialog,
      tell: (id: number, value: string) => void,
    ) =>
      show({
        title,
        message,
        buttons: buttons.flatMap((button) =>
          Object.entries(button).map(([id, text]) => ({ text, press: () => tell(Number(id), "") })),
        ),
      }),
  }));
else
  reactModule("DialogManagerAndroid", () => ({
    getConstants: () => ({ buttonClicked: "buttonClicked", dismissed: "dismissed", ...keys }),
    showAlert: (
      { title = "", message = "", ...texts }: AndroidDialog,
      _fail: unknown,
      tell: (action: string, key: number) => void,
    ) => {
      // In the background Android's code keeps the dialog for later, but in an object that is lost by then.
      if (front.state !== "active") return;
      dialogs.pop()?.replace?.();
      show({
        title,
        message,
        replace: () => tell("dismissed", 0),
        buttons: Object.entries(keys).flatMap(([name, key]) => {
          const text = texts[name as keyof typeof keys];
          return text ? [{ text, press: () => tell("buttonClicked", key) }] : [];
        }),
      });
    },
  }));
