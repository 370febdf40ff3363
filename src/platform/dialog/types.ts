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
  /** Closes without a button too: back button, Escape, a tap beside it. */
  cancelable?: boolean;
  /** Called when it was closed without a button. */
  onDismiss?: () => void;
};

export interface DialogHostProps {
  /** In browsers, where the app draws its dialogs itself. */
  fontSize?: number;
}

/** Dialogs wait for each other: one is shown at a time, in the order asked for. */
export type ShowDialog = (options: DialogOptions) => void;
