export type DialogButton = {
  text: string;
  style?: "default" | "cancel" | "destructive";
  onPress?: () => void;
};

export type DialogOptions = {
  title: string;
  message?: string;
  /** One button "OK" when none are given. Android has room for three and drops the rest. */
  buttons?: DialogButton[];
  /** Can be closed without a button: by the back button, Escape or a tap outside. */
  cancelable?: boolean;
  /** Called when it was closed without a button. */
  onDismiss?: () => void;
};

export interface DialogHostProps {
  /** Only used in browsers, where the app draws its dialogs itself. */
  fontSize?: number;
}

/** Shows dialogs one at a time, in the order of the calls. */
export type ShowDialog = (options: DialogOptions) => void;
